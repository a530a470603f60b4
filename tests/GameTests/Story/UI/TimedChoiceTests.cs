using Fablet.Engine;
using Quorvel;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>Nobody loses a choice to the clock while they can't see it.</summary>
public sealed class TimedChoiceTests
{
    /// <summary>One after the other, as the ways lead.</summary>
    [Theory]
    [InlineData("a price", nameof(UIPopPackage), nameof(UIPopStore))]
    [InlineData("an advert", nameof(UIPopStoryChoiceAds))]
    [InlineData("the pass", nameof(UISubviewReadingReward))]
    [InlineData("the inventory", nameof(UIInventoryViewModern))]
    [InlineData("the board", nameof(UIIdeaBoardModern))]
    [InlineData("a letter", nameof(UIPopCommonFeedback))]
    [InlineData("a question", nameof(UIPopCommonWarningMin))]
    [InlineData("nothing")]
    public void AClockStandsStillBehindWhateverCoversTheChoice(string way, params string[] views)
    {
        using var screen = new ReadingScreen(story: "S006");
        screen.Read("*StartChoice (Time 3|Default B)", "Anna: Where?", "#Choice_way", "A. Left (Cost Diamond 50)", "B. Right", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<UITimingChoiceModern>() is not null));
        var clock = screen.Shown<UITimingChoiceModern>()!;
        screen.Run(1.1f);
        var ui = StoryDisplayManager.Instance.UIManager;
        switch (way)
        {
            case "a price": screen.Tap(screen.Option("A").Object); break;
            case "the inventory": ui.DisplayInventoryView(shouldEndExecute: false, openFormStory: false, null); break;
            case "the board": ui.DisplayIdeaBoard(shouldEndExecute: false, default, null, openFormStory: false); break;
            case "the pass": UISubviewReadingReward.OpenAsPopup(); break;
            case "nothing": WindowManager.Instance!.OpenPanel("UIPopNowhere"); break;
            default: WindowManager.Instance!.LoadPanel<UIBaseAnimationView>(views[0])!.Open(); break;
        }
        foreach (var view in views)
        {
            screen.Run(8);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "questions", $"clock behind {view}.png"));
            Assert.Null(screen.Director.SDM.GetOptionList("Choice_way"));
            var cover = UIChiefDirector.Instance!.Object.GetAllInChildren<Component>().Find(part => part.GetType().Name == view);
            Assert.NotNull(cover);
            (cover as StoryAnimBase)?.Close();
            (cover as UIBaseAnimationView)?.Close();
        }
        if (views.Length > 0)
            Assert.Equal("2", clock.Object.GetInChildren<Label>()!.Text);
        Assert.True(screen.World.Host.RunUntil(() => screen.Text == "B", 4), string.Join('\n', screen.World.Faults));
    }

    /// <param name="height">The window's, when the clock comes.</param>
    [Theory]
    [InlineData(1920)]
    [InlineData(2500)]
    public void AClockLeavesALongQuestionReadable(int height)
    {
        using var screen = new ReadingScreen(1080, height);
        var question = string.Concat(Enumerable.Repeat("Every harbour has one night it would rather forget. ", 5));
        screen.Read("*StartChoice (Time 9|Default A)", "Anna: " + question, "#Choice_way", "A. Left", "B. Right", "C. Back", "A", "B", "C", "*EndChoice");
        Assert.True(screen.World.Host.RunUntil(() => screen.Shown<UITimingChoiceModern>() is not null));
        Screen.Resize(1080, 1920);
        screen.Run(0.1f);
        var (clock, text) = (screen.Shown<UITimingChoiceModern>()!.Object.Box, screen.Shown<UIDialogText>()!.TmpText.Box);
        Assert.False(text.AreaIn(clock).Overlaps(clock.Area));
    }

    /// <summary>Without an option to take at its end no time runs.</summary>
    [Fact]
    public void NobodyIsLedAlongAHiddenWay()
    {
        using var screen = new ReadingScreen();
        screen.Read("*SetAttribute Trust 0 #trust", "*StartChoice (Time 2|Default A)", "Anna: Where?", "#Choice_way", "A. Left (HideWhen Trust == 0)", "B. Right", "A", "Narrator: A", "B", "Narrator: B", "*EndChoice");
        screen.Run(8);
        Assert.Equal((true, null), (screen.Option("B").Button.Interactable, screen.Director.SDM.GetOptionList("Choice_way")));
    }
}
