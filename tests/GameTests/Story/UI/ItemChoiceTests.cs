using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.UI;
using SkiaSharp;

namespace Fablet.GameTests;

/// <summary>Choices whose options, or whose question, is a thing.</summary>
public sealed class ItemChoiceTests : IDisposable
{
    private readonly ReadingScreen screen = new(story: "S006");

    public void Dispose() => screen.Dispose();

    /// <summary>In plain reading and in a telephone call. A locked one explains itself, a paid one is paid once.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AThingIsSelectedThenTaken(bool inCall)
    {
        string[] choice = ["*StartChoice (Type ChooseItem)", "Amadi: What can you spare?", "#Choice_offering", "A. One of your gloves (ItemFile red_glove)",
            "B. Your fountain pen (ItemFile fountain_pen|LockWhen Trust == 0|Tip Not yet)", "C. Your ticket, which you will need again before the night is over (Cost Diamond 12|ItemFile blank_ticket)",
            "A", "B", "C", "*EndChoice"];
        string[] lines = ["*SetAttribute Trust 0 #trust", .. inCall ? (string[])["*AddPhoneCall On Amadi", .. choice, "*RemovePhoneCall"] : choice, "Narrator: Done."];
        screen.Read(lines);
        Assert.True(screen.World.Host.RunUntil(() => Pictures.Count == 3), string.Join('\n', screen.World.Faults));
        screen.Run(1);
        Save("things");
        foreach (var (picture, taken) in new[] { (1, false), (0, false), (2, true) })
        {
            screen.Tap(Pictures.First(each => each.Object.Parent!.Name == $"Place3{picture + 1}").Object);
            screen.Run(0.5f);
            Save($"thing {picture}");
            // The reader looks at the glove, and leaves it.
            if (picture != 0)
                screen.Tap(screen.Button("Confirm")!);
            screen.Run(0.5f);
            Assert.Equal(taken ? 8 : 20, screen.Diamonds);
        }
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Equal("C", screen.Director.SDM.GetOption("Choice_offering"));
    }

    /// <summary>It tells that there is no connection, or shows the pass.</summary>
    [Fact]
    public void TheBalanceIsSeenAgainAfterAWindow()
    {
        screen.Read("*StartChoice (Type ChooseItem)", "Amadi: What can you spare?", "#Choice_offering", "A. Your ticket (Cost Diamond 12|ItemFile blank_ticket)", "A", "*EndChoice");
        Assert.True(screen.World.Host.RunUntil(() => Pictures.Count == 1), string.Join('\n', screen.World.Faults));
        screen.Run(1);
        screen.Tap(Pictures[0].Object);
        screen.Run(1);
        var balance = Scenes.FindFirst<UIStoryTopBar>()!.Object.Find("Diamonds")!.Box;
        var before = Look();
        var window = WindowManager.Instance!.LoadPanel<UIBaseAnimationView>(nameof(UIPopCommonWarningMin))!;
        window.Open();
        screen.Run(1);
        window.Close();
        screen.Run(1);
        Assert.Equal(before, Look());

        List<SKColor> Look()
        {
            using var picture = screen.World.Host.Picture();
            var (from, to) = (balance.ToScreen(balance.Area.Min), balance.ToScreen(balance.Area.Max));
            return [.. Enumerable.Range(0, 20).Select(i => Vector2.Lerp(from, to, i / 20f)).Select(place => picture.GetPixel((int)place.X, picture.Height - 1 - (int)place.Y))];
        }
    }

    [Fact]
    public void ArrowKeysLeadFromThingToThing()
    {
        screen.Read("*StartChoice (Type ChooseItem)", "Amadi: What can you spare?", "#Choice_offering", "A. A glove (ItemFile red_glove)", "B. A pen (ItemFile fountain_pen)",
            "C. A ticket (ItemFile blank_ticket)", "A", "B", "C", "*EndChoice", "Narrator: Done.");
        screen.Run(4);
        // The first, the last, back to the one between them, on again, and to the button below.
        foreach (var key in (Key[])[Key.Right, Key.Enter, Key.Right, Key.Right, Key.Enter, Key.Left, Key.Enter, Key.Right, Key.Enter, Key.Right, Key.Enter])
        {
            screen.World.Host.Press(key);
            screen.Run(0.8f);
        }
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Equal("C", screen.Director.SDM.GetOption("Choice_offering"));
    }

    [Fact]
    public void AThingThatStandsAloneIsLarge()
    {
        var widths = new[] { 1, 2 }.Select(count =>
        {
            screen.Read(["*StartChoice (Type ChooseItem)", "Amadi: What can you spare?", "#Choice_offering", .. new[] { "A. A glove (ItemFile red_glove)", "B. A pen (ItemFile fountain_pen)" }.Take(count),
                .. new[] { "A", "B" }.Take(count), "*EndChoice"]);
            screen.Run(2);
            Save($"things of {count}");
            return Pictures[0].Object.WorldScale.X;
        }).ToList();
        Assert.Equal(1.77f, widths[0] / widths[1], 0.01f);
    }

    [Fact]
    public void LongTextsAboutThingsShowWhole()
    {
        screen.Read("*StartChoice (Type ChooseItem)", "Amadi: Lay on the table what is dearest to you, and tell me why you don’t want to keep it any longer.", "#Choice_offering",
            "A. Something that you have kept in a pocket for years, and never once shown to anybody (ItemFile red_glove|Cost Diamond 12)", "A", "*EndChoice");
        screen.Run(2);
        screen.Tap(Pictures[0].Object);
        screen.Run(0.5f);
        Save("long texts");
        var (question, button) = (UIStoryScene.UIInteractable!.FindDeep("Prompt")!, screen.Button("Confirm")!);
        Assert.InRange(question.Get<Label>()!.Layout.Size.Height, 0, question.Box.Height);
        Assert.InRange(Layout.PreferredHeight(button.Box), 0, button.Box.Height);
    }

    [Theory]
    [InlineData("File")]
    [InlineData("Item")]
    public void AThingAsks(string parameter)
    {
        screen.Read($"*StartChoice ({parameter} suitcase)", "Narrator: Whose is it?", "#Choice_case", "A. Mine", "B. His", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice", "*ItemDisplay Close", "Narrator: Done.");
        screen.Run(2);
        Save("asking " + parameter);
        screen.Tap(screen.Button("Option2")!);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "B"), string.Join('\n', screen.World.Faults));
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
    }

    /// <summary>What the reader knows of a thing stands beside it: at once, after other lines, and when the reader comes back to it.</summary>
    [Theory]
    [InlineData("*ItemDisplay Description")]
    [InlineData("Narrator: It is heavy.", "*ItemDisplay Description")]
    [InlineData("*ItemDisplay Description", "*ItemDisplay Description", "*ItemDisplay Close")]
    public void AThingIsDescribed(params string[] route)
    {
        string[] lines = ["*StartChoice (Item suitcase)", "Narrator: Whose is it?", "#Choice_case", "A. Look at it", "B. Leave it", "A", .. route, "Narrator: Done.", "B", "Narrator: B", "*EndChoice"];
        var description = DataEntityManager.Instance.TranslateItemText(screen.Director.StoryConfig!.GetConfigItem("suitcase")!.GetDescription(0));
        screen.Read(lines);
        screen.Run(2);
        screen.Tap(screen.Button("Option1")!);
        for (var visit = 0; visit < 2; visit++)
        {
            for (var i = 0; i < 30 && !IsDescribed(); i++)
            {
                screen.Tap();
                screen.Run(0.5f);
            }
            Assert.True(IsDescribed(), screen.Text);
            Save($"described {route.Length} {visit}");
            if (visit == 0)
                screen.Read(lines);
        }
        while (IsDescribed())
        {
            screen.Tap(screen.Button("Next")!);
            screen.Run(1);
        }
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "Done."), string.Join('\n', screen.World.Faults));
        Assert.Null(screen.Shown<UIItemDisplay>());

        bool IsDescribed() => UIStoryScene.UIInteractable!.GetAllInChildren<Label>().Exists(label => label.Text == description);
    }

    private List<UIItemChoiceImage> Pictures => UIStoryScene.UIInteractable!.GetAllInChildren<UIItemChoiceImage>();

    private void Save(string name) => screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"{name}.png"));
}
