using Fablet.Engine;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>A reader who leaves the mouse alone but for answers.</summary>
public sealed class KeyboardTests
{
    /// <summary>One has every telephone, letter and screen that there is; the other ends its chapters with two pages.</summary>
    /// <param name="way">Leads to the button for the next chapter.</param>
    [Theory]
    [InlineData("S003", Key.Tab)]
    [InlineData("S007", Key.Down)]
    public void EnterLeadsThroughAChapterAndIntoTheNext(string story, Key way)
    {
        using var game = new GameRun();
        game.Reader.Story = story;
        // Letters write themselves to their end by then.
        game.Reader.Patience = 1.5f;
        var (isResting, last) = (false, "");
        var stuck = new List<string>();
        game.Reader.Rested = (page, text) =>
        {
            var line = StoryDirector.Instance.ScriptInterpreter.CurLineComp;
            var place = $"{page} {text} {line?.TextLineCount}";
            if (place == last)
                stuck.Add(place);
            // The reader taps: an answer, or what the key didn't reach.
            last = page == ReaderPage.Choice || line is LineGroupChoiceOptions || place == last ? "" : place;
            isResting = last.Length > 0;
            game.Reader.Enabled = !isResting;
        };
        while (StoryDirector.Instance.ChapterIndex < 2)
        {
            game.ReadUntil(() => isResting || StoryDirector.Instance.ChapterIndex == 2);
            isResting = false;
            // The next chapter costs a ticket: Enter spends it only for who has gone to that button.
            for (var steps = 0; steps < 9 && Scenes.FindFirst<UICompleteViewBase>() is not null && Focus.Current?.Name != "Next"; steps++)
                game.World.Host.Press(way);
            game.World.Host.Press(Key.Enter);
            game.World.Host.Run(0.5f);
            game.Reader.Enabled = true;
        }
        Assert.Empty(stuck);
    }

    /// <summary>Below a text, on a telephone, and side by side.</summary>
    [Theory]
    [InlineData("*StartChoice", "MC: Which way?", "#Choice_keys", "A. Left", "B. Right", "A", "MC: Left.", "B", "MC: Right.", "*EndChoice")]
    [InlineData("*AddChat (Theo)", "Theo: Well?", "*StartChoice", "MC: Which way?", "#Choice_keys", "A. Left", "B. Right", "A", "MC: Left.", "B", "MC: Right.", "*EndChoice", "*RemoveChat")]
    [InlineData("*StartNameInput MC", "#FirstName Anna", "*StartConfirm", "MC: Is this my name?", "#Choice_keys", "A. Yes", "B. No", "*EndConfirm", "*EndNameInput")]
    public void ArrowsLeadToAnAnswer(params string[] lines)
    {
        using var screen = new ReadingScreen();
        screen.Read(lines);
        screen.Run(4);
        for (var pages = 0; pages < 5 && !Scenes.FindAll<Button>().Exists(static button => button.IsAnswer && Focus.IsReachable(button)); pages++)
        {
            screen.World.Host.Press(Key.Enter);
            screen.Run(2.5f);
        }
        foreach (var key in (ReadOnlySpan<Key>)[Key.Down, Key.Down, Key.Enter])
            screen.World.Host.Press(key);
        screen.Run(2);
        Assert.Equal(["B"], screen.Director.SDM.GetOptionList("Choice_keys")!);
    }

    /// <summary>Enter alone takes the gold one, which stands on the right.</summary>
    [Theory]
    [InlineData(Key.Left, "no")]
    [InlineData(Key.Right, "yes")]
    public void AnArrowLeadsToTheAnswerOfAQuestionThatItPointsTo(Key arrow, string answer)
    {
        using var screen = new LobbyScreen();
        var heard = "";
        var question = UIPopCommonWarningMin.CreateView("RESTART_WARNING_CONTENT", "RESTART_WARNING_TITLE", "BTN_YES", "BTN_NO", bSingleButton: false)!;
        question.RegisterButton(() => heard = "yes", () => heard = "no");
        question.Open();
        screen.Run(1);
        screen.World.Host.Press(arrow);
        screen.World.Host.Press(Key.Enter);
        screen.Run(0.5f);
        Assert.Equal(answer, heard);
    }

    [Fact]
    public void ArrowsTurnSuggestedStories()
    {
        using var lobby = new LobbyRun();
        var view = WindowManager.Instance!.LoadPanel<UIPopSimilarStories>(nameof(UIPopSimilarStories))!;
        view.InitView("S001", ["S006", "S005"], null);
        view.Open();
        lobby.Run(1);
        foreach (var (key, title) in new[] { (Key.Right, "Nine Doors Below"), (Key.Right, "Nine Doors Below"), (Key.Left, "Slow Train North") })
        {
            lobby.Game.World.Host.Press(key);
            lobby.Run(0.1f);
            Assert.Equal(title, view.Object.FindDeep("Title")!.Get<Label>()!.Text);
        }
    }

    /// <summary>It would end the game.</summary>
    [Fact]
    public void EscapeAtAChaptersEndLeadsToTheStories()
    {
        using var game = new GameRun();
        game.ReadUntil(static () => UIStoryScene.UIInteractable?.GetInChildren<UICompleteViewBase>() is not null);
        game.Reader.Enabled = false;
        game.World.Host.Run(1);
        game.World.Host.Press(Key.Escape);
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    [Fact]
    public void EnterGoesOnFromTheLobby()
    {
        using var lobby = new LobbyRun(prepare: BeginAStory);
        lobby.Save("enter");
        lobby.Game.World.Host.Press(Key.Enter);
        lobby.WaitForStory();
    }

    /// <summary>The first page has a button of its own, the next one none, and its middle has gone below the lobby's head.</summary>
    [Fact]
    public void EnterOpensTheStoryThatAnArrowHasBroughtToTheLobbysTop()
    {
        using var lobby = new LobbyRun(prepare: BeginAStory);
        foreach (var key in (Key[])[Key.Tab, Key.Tab, Key.Down, Key.Down, Key.Right, Key.Enter])
        {
            lobby.Game.World.Host.Press(key);
            lobby.Run(1);
        }
        Assert.NotNull(Scenes.FindFirst<UIPopStoryLauncher>());
    }

    private static void BeginAStory(GameRun game)
    {
        game.Reader.Enabled = true;
        game.ReadUntil(() => game.Pages.Count > 5);
        UserDataManager.Instance.SetLastPosition("Lobby");
        game.Restart();
        game.Reader.Enabled = false;
    }
}
