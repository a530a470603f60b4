using System.Diagnostics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Console;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>What testers reach over the chapter that they read.</summary>
public sealed class TesterToolsTests : IDisposable
{
    private static readonly string[] Ways =
    [
        "*StartChoice", "Narrator: Which way?", "#Choice_S001_way", "A. Left", "B. Right",
        "A", "Narrator: Went left.", "B", "Narrator: Went right.", "Narrator: And on.", "*EndChoice",
    ];

    private readonly ReadingScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void AJumpIntoAnOptionOfALongChapterGoesOnThere()
    {
        var script = new List<string>();
        for (var i = 1; i <= 1480; i++)
            script.Add($"Narrator: Before {i}.");
        script.AddRange(Ways);
        for (var i = 1; i <= 1480; i++)
            script.Add($"Narrator: After {i}.");
        screen.Read([.. script]);
        screen.Run(0.5f);

        var pop = Open<StoryCheatPop>();
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-lines.png"));
        Input(pop, "ScriptLine").Text = $"{LineOf("Narrator: And on.")}";
        var clock = Stopwatch.StartNew();
        Press(pop, "Jump there");
        screen.Run(0.1f);
        var seconds = clock.Elapsed.TotalSeconds;
        pop.Close();
        screen.Run(3);
        Assert.Equal("And on.", screen.Text);
        // Half a second on a quiet machine.
        Assert.InRange(seconds, 0, 2);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-jump.png"));

        int LineOf(string text) => script.IndexOf(text) + 2;
    }

    [Fact]
    public void AfterAJumpToAChoiceNothingAsksForATap()
    {
        screen.Read(["Narrator: Rain.", .. Ways]);
        screen.Run(12);
        Assert.NotNull(Scenes.FindFirst<UIHandTap>());
        screen.Director.FastCompleteByMD5(StoryCheatPopLine.FindMainChoice(screen.Director.ScriptInterpreter.CurLineComp, 1)!);
        screen.Run(3);
        Assert.True(screen.Option("A").Object.ActiveSelf);
        Assert.Null(Scenes.FindFirst<UIHandTap>());
    }

    [Theory]
    [InlineData("// Later.", "Narrator: Sun.")]
    [InlineData("*StartCondition", "#Condition_S001_day", "A. day ()", "A", "Narrator: Sun.", "*EndCondition")]
    [InlineData("*AddAnim (File sea_walls)", "Narrator: Sun.", "*RemoveAnim")]
    [InlineData("*If (HasItem key)", "#If_S001_key", "Narrator: Never read.", "*Else", "Narrator: Sun.", "*Endif")]
    public void TheLineBeforeIsTheLastOneThatWaitedForATap(params string[] lines)
    {
        screen.Read(["Narrator: Rain.", "Narrator: Still rain.", .. lines]);
        for (var taps = 0; taps < 2; taps++)
        {
            screen.Run(2);
            screen.Tap();
        }
        screen.Run(1);
        Assert.Equal("Sun.", screen.Text);
        GoBack();
        Assert.Equal("Still rain.", screen.Text);
    }

    [Fact]
    public void FromAChoiceOfClothesTheWayBackLeadsOutOfIt()
    {
        screen.Read("Narrator: Rain.", "*StartLookChoice MC", "*StartHairChoice", "#Choice_S001_hair", "A. Short (File bob)", "B. Long (File long)", "*EndHairChoice", "*EndLookChoice");
        screen.Run(2);
        screen.Tap();
        screen.Run(2);
        Assert.IsType<LineGroupAppearanceOptions>(screen.Director.ScriptInterpreter.CurLineComp);
        GoBack();
        Assert.Equal("Rain.", screen.Text);
    }

    [Fact]
    public void FromAChaptersEndTheWayBackLeadsIntoIt()
    {
        screen.Read("Narrator: Rain.", "Narrator: Sun.");
        for (var taps = 0; taps < 2; taps++)
        {
            screen.Run(2);
            screen.Tap();
        }
        screen.Run(3);
        Assert.True(screen.Director.IsEnding());
        GoBack();
        Assert.Equal(("Sun.", 1), (screen.Text, PlayerDataManager.Instance.GetStoryBrief("S001")!.CurChapterIndex));
    }

    /// <param name="line">Asked for by its number.</param>
    /// <param name="next">What follows there.</param>
    [Theory]
    [InlineData("Narrator: Storm.", "Storm.", "Closed.")]
    [InlineData("Narrator: Calm.", "Calm.", "Closed.")]
    [InlineData("*Elseif (HasItem coin)", "Ajar.", "A gull.")]
    [InlineData("Narrator: A gull.", "A gull.", "Sun.")]
    public void AJumpReachesTheLineWhereverItStands(string line, string text, string next)
    {
        string[] script =
        [
            "Narrator: Rain.", "*StartCondition", "#Condition_S001_sky", "A. storm (HasItem key)", "B. calm ()", "A", "Narrator: Storm.", "B", "Narrator: Calm.", "*EndCondition",
            "*If (HasItem key)", "#If_S001_door", "Narrator: Open.", "*Elseif (HasItem coin)", "Narrator: Ajar.", "*Else", "Narrator: Closed.", "*Endif",
            "*StartInsertGroup", "*StartInsertOption gull", "Narrator: A gull.", "*EndInsertOption", "*StartInsertOption bell", "Narrator: A bell.", "*EndInsertOption", "*EndInsertGroup",
            "*OpenInsertOption gull", "Narrator: Sun.",
        ];
        screen.Read(script);
        screen.Run(0.5f);
        screen.Director.FastCompleteByMD5(StoryCheatPopLine.AnalyticsRoute(Array.IndexOf(script, line) + 2, ANTLRManager.GetRootLineGroupStory()));
        screen.Run(2);
        Assert.Equal(text, screen.Text);
        screen.Tap();
        screen.Run(2);
        Assert.Equal(next, screen.Text);
    }

    /// <summary>Out of the list, with the tab left open.</summary>
    [Fact]
    public void OneJumpFollowsAnother()
    {
        screen.Read(["Narrator: Rain.", "Narrator: Still rain.", .. Ways, "Narrator: Sun."]);
        screen.Run(0.5f);
        var pop = Open<StoryCheatPop>();
        Jump("Sun", "Sun.");
        Jump("Still rain", "Still rain.");
        Pick("StartChoice");
        Press(pop, "Into block ›");
        Pick("B.");
        Press(pop, "Into block ›");
        Jump("And on", "And on.");
        Jump("Went right", "Went right.");
        Press(pop, "‹ Out of block");
        Press(pop, "‹ Out of block");
        Jump("Still rain", "Still rain.");

        void Pick(string row) => pop.Object.GetAllInChildren<JumpSingleLine>().First(line => line.LineText.Text.Contains(row)).Button.Click();

        void Jump(string row, string text)
        {
            Pick(row);
            Press(pop, "Read from here");
            screen.Run(3);
            Assert.Equal(text, screen.Text);
        }
    }

    [Fact]
    public void ALineIsFoundByItsWordsAsKeyboardsWriteThem()
    {
        screen.Read("Narrator: Rain.", "Narrator: Don’t go.");
        screen.Run(0.5f);
        var pop = Open<StoryCheatPop>();
        var row = pop.Object.GetAllInChildren<JumpSingleLine>()[1];
        var before = row.LineText.Color;
        Input(pop, "Search").Text = "Don't go";
        Press(pop, "Find");
        Assert.NotEqual(before, row.LineText.Color);
    }

    [Fact]
    public void OutsideOfABlockTheSearchIsForWhatStandsThere()
    {
        screen.Read(["Narrator: Rain.", "Narrator: Snow.", .. Ways]);
        screen.Run(0.5f);
        var pop = Open<StoryCheatPop>();
        pop.Object.GetAllInChildren<JumpSingleLine>()[2].Button.Click();
        Press(pop, "Into block ›");
        Search("right");
        Press(pop, "‹ Out of block");
        var row = pop.Object.GetAllInChildren<JumpSingleLine>()[1];
        var before = row.LineText.Color;
        Search("Snow");
        Assert.NotEqual(before, row.LineText.Color);

        void Search(string text)
        {
            Input(pop, "Search").Text = text;
            Press(pop, "Find");
        }
    }

    [Fact]
    public void ALongLineOpensBelowItsRow()
    {
        screen.Read("Narrator: Rain, and whatever else falls from a sky over Skerrow between the last ferry and the first.", "Narrator: Sun.");
        screen.Run(0.5f);
        var rows = Open<StoryCheatPop>().Object.GetAllInChildren<JumpSingleLine>();
        var before = rows[1].Object.Position.Y;
        screen.Tap(rows[0].Object.FindDeep("More")!);
        screen.Run(0.2f);
        Assert.True(rows[0].LineDetail.ActiveAndEnabled);
        Assert.True(rows[1].Object.Position.Y < before);
    }

    [Fact]
    public void AGenderCanBeSwitchedToAndFro()
    {
        screen.Director.StoryConfig = new StoryConfig { _GenderConfig = new StoryGenderConfig { ChooseGender = true, Character = [new GenderChooseCharacter { Name = "Leo", DefaultGender = "M" }] } };
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        var pop = Open<StoryCheatPop>();
        Press(pop, "Story");
        screen.Run(0.2f);
        foreach (var gender in (string[])["F", "M", "F"])
        {
            screen.Tap(pop.Object.GetInChildren<GenderRow>()!.Object.FindDeep(gender)!);
            screen.Run(0.2f);
            Assert.Equal(gender, screen.Director.SDM.GetGenderChoice("Leo"));
        }
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-genders.png"));
    }

    [Theory]
    [InlineData("Courage", EValueType.Long, "abc", "3")]
    [InlineData("Courage", EValueType.Long, "12", "12")]
    [InlineData("Name", EValueType.String, "12", "12")]
    public void AnAttributeKeepsItsType(string name, EValueType type, string typed, string kept)
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        var progress = screen.Director.SDM;
        progress.SetAttribute(name, type == EValueType.Long ? 3 : "Anna");
        var pop = Open<StoryCheatPop>();
        Press(pop, "Story");
        var row = pop.Object.GetInChildren<AttrRowController>()!;
        Assert.Equal(name, row.AttributeName);
        row.OnEditBtn();
        Input(row, "Value").Text = typed;
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-attributes.png"));
        Press(pop, "Store");
        var value = progress.GetChapterAttributes()[name];
        Assert.Equal((type, kept), (value.ValType, type == EValueType.Long ? $"{value.LongVal}" : value.StrVal));
    }

    /// <summary>Or this reader would stand before a chapter that never opens, at the next start, too.</summary>
    [Fact]
    public void AChapterThatIsNotThereIsNotOpened()
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        var pop = Open<StoryCheatPop>();
        Press(pop, "Story");
        Input(pop, "Chapter").Text = "3";
        Press(pop, "Open this chapter");
        Assert.Equal((1, 1), (screen.Director.ChapterIndex, PlayerDataManager.Instance.GetStoryBrief("S001")?.CurChapterIndex ?? 1));
    }

    [Fact]
    public void LiveValuesStayOnTheScreenUntilTheyAreSwitchedOff()
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        foreach (var isOn in (bool[])[true, false])
        {
            var pop = Open<CheatPop>();
            Press(pop, "Story");
            screen.Run(0.2f);
            screen.Tap(pop.Object.FindDeep("Live")!);
            pop.Close();
            screen.Run(1);
            Assert.Equal(isOn, UIStoryScene.UIAttributePanel!.ActiveSelf);
        }
    }

    [Fact]
    public void MoneyComesFromTheServer()
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        var before = screen.Diamonds;
        var pop = Open<CheatPop>();
        Press(pop, "+ 100 diamonds");
        screen.Run(0.5f);
        Assert.Equal(before + 100, screen.Diamonds);
        Press(pop, "No diamonds");
        screen.Run(0.5f);
        Assert.Equal(0, screen.Diamonds);
        foreach (var tab in (string[])["Rewards", "Game", "Story"])
        {
            Press(pop, tab);
            screen.Run(0.2f);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, $"tools-{tab}.png"));
        }
        Assert.Empty(screen.World.Faults);
    }

    [Fact]
    public void WhatIsAddedIsChosenFromAList()
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        var pop = Open<CheatPop>();
        Press(pop, "Items");
        screen.Tap(pop.Object.FindDeep("Kind")!);
        screen.Run(0.2f);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-kinds.png"));
        screen.Tap(Find(pop, "Coin").Object);
        screen.Run(0.2f);
        Input(pop, "Amount").Text = "5";
        Press(pop, "Add");
        screen.World.WaitUntil(static () => PlayerDataManager.Instance.Coin == 5);
    }

    /// <summary>All but those that end or restart the game, or break something on purpose.</summary>
    [Fact]
    public void EveryToolWorks()
    {
        screen.Read("Narrator: Rain.", "Narrator: Still rain.");
        screen.Run(0.5f);
        PlayerDataManager.Instance.UpdateCurrentDay();
        var pop = Open<CheatPop>();
        foreach (var tab in (string[])["Items", "Rewards", "Game", "Story"])
        {
            Press(pop, tab);
            screen.Run(0.1f);
            foreach (var input in pop.Object.GetAllInChildren<TextInput>())
                input.Text = "1";
            foreach (var button in pop.Object.GetAllInChildren<Button>())
                if (button.Object.GetInChildren<Label>()?.Text is { } text && !(text.StartsWith("Close") || text is "Items" or "Rewards" or "Game" or "Story"
                    or "Delete the player" or "Delete downloads" or "Spoil BLL’s content" or "Spoil BLL’s file" or "Test crash" or "Print the replay" or "English" or "简体" or "繁體" or "Open"))
                {
                    button.Click();
                    screen.Run(0.05f);
                    Assert.True(!screen.World.Faults.Any(), $"{tab}, {text}: {string.Join('\n', screen.World.Faults)}");
                }
        }
    }

    [Fact]
    public void ASwitchShowsWhatHoldsAlsoWhenTheToolsOpenAgain()
    {
        screen.Read("Narrator: Rain.");
        screen.Run(0.5f);
        foreach (var wasOn in (bool[])[true, false])
        {
            var pop = Open<CheatPop>();
            Press(pop, "Game");
            screen.Run(0.2f);
            var repair = pop.Object.FindDeep("LoopRepair")!.Get<Toggle>()!;
            Assert.Equal((wasOn, wasOn), (repair.IsOn, GameCheat.isUseLoopChoice));
            screen.Tap(repair.Object);
            Assert.Equal((!wasOn, !wasOn), (repair.IsOn, GameCheat.isUseLoopChoice));
            pop.Close();
            screen.Run(1);
        }
    }

    [Fact]
    public void WithoutAChapterThereIsNoOtherToOpen()
    {
        UIStoryScene.UIInteractable!.DestroyNow();
        var pop = Open<CheatPop>();
        Press(pop, "Story");
        Assert.False(Find(pop, "Open a chapter").Interactable);
    }

    [Fact]
    public void TheLogOpensOverTheChapterAndClosesAgain()
    {
        screen.Read("Narrator: Rain.");
        LauncherScene.LoadLogView();
        screen.Run(0.5f);
        LogUtil.Warning("Somebody has seen a <gull>.");
        screen.Tap(Scenes.FindFirst<TolvaConsoleEntry>()!.Object.FindDeep("Log")!);
        screen.Run(0.2f);
        var console = Scenes.FindFirst<TolvaConsole>()!;
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "tools-log.png"));
        Assert.Contains("Somebody has seen", console.Object.FindDeep("Text")!.Get<Label>()!.Text);
        Press(console, "Close");
        Assert.False(console.Object.FindDeep("Panel")!.ActiveSelf);
    }

    private void GoBack()
    {
        ResourcesAssetHelper.LoadGameObject("UI/Widgets/Stories/Cheat/CheatBox", UIChiefDirector.Instance!.overlay.SafeRoot)!.Get<CheatBox>()!.OnGoPreLineBtn();
        screen.Run(2);
    }

    private static TextInput Input(Component parent, string name) => parent.Object.FindDeep(name)!.Get<TextInput>()!;

    private T Open<T>() where T : UIOrvaneAnimView
    {
        var view = WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!;
        view.Open();
        screen.Run(0.5f);
        return view;
    }

    private static void Press(Component parent, string text) => Find(parent, text).Click();

    private static Button Find(Component parent, string text) =>
        parent.Object.GetAllInChildren<Button>().First(button => button.Object.GetInChildren<Label>()?.Text == text);
}
