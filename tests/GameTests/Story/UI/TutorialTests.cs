using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;
using Quorvel.Tutorial;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Tutorials as stories ask for them: whatever is missing, there is always a next tap.</summary>
public sealed class TutorialTests : IDisposable
{
    private readonly ReadingScreen screen = new(story: "S006");

    public void Dispose() => screen.Dispose();

    [Fact]
    public void TheInventoryIsExplainedOnce()
    {
        const string explain = "*OpenInventoryTutorialStep1: What you find is kept here.";
        screen.Read("*AddInventoryItem red_glove 1 #glove", "Narrator: One.", explain, "Narrator: Two.", explain, "Narrator: Three.");
        Next("One.");
        screen.Tap();
        screen.Run(3);
        screen.Tap(Scenes.FindFirst<UIInventoryTutorial>()!.Object.FindDeep("Dialog")!);
        screen.Run(1);
        Assert.False(TutorialManager.IsTutorialFinished(TutorialID.Inventory1));
        screen.Tap(Scenes.FindFirst<UIInventoryMenu>()!.Object);
        Next("Two.");
        Assert.True(TutorialManager.IsTutorialFinished(TutorialID.Inventory1));

        screen.Tap(screen.Shown<UIInventoryViewModern>()!.Object.FindDeep("Close")!);
        screen.Run(1);
        screen.Tap();
        Next("Three.");
    }

    /// <summary>Its button lies bare, and the words say so.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(3)]
    public void WhoOpensTheBoardBeforeTheWordsAreTappedAwayIsLedOn(float seconds)
    {
        screen.Read("*AddIdeaBoardItem name_tag #tag", "*OpenIdeaBoardTutorialStep1: It hangs on your board. Tap it.", "*OpenIdeaBoardTutorialStep2: This one is new.", "Narrator: Two.");
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<UITutorialView>() is not null));
        screen.Run(seconds);
        screen.Tap(Scenes.FindFirst<UIIdeaBoardMenu>()!.Object);
        for (var steps = 0; steps < 2; steps++)
        {
            screen.Run(3);
            screen.Tap(Scenes.FindFirst<UITutorialView>()!.Next!);
        }
        screen.Run(3);
        screen.Tap(screen.Shown<UIIdeaBoardBase>()!.CloseBtn.Object);
        Next("Two.");
    }

    /// <summary>Who leaves in the middle of the second step gets it again.</summary>
    [Fact]
    public void TheTapThatEndsOneStepIsNoneForTheNext()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*OpenInventoryTutorialStep1: What you find is kept here.", "*OpenInventoryTutorialStep2: Look at this one.", "Narrator: Two.");
        screen.Run(3);
        Follow();
        Assert.Equal((true, false), (TutorialManager.IsTutorialFinished(TutorialID.Inventory1), TutorialManager.IsTutorialFinished(TutorialID.Inventory2)));
        Follow();
        Assert.True(TutorialManager.IsTutorialFinished(TutorialID.Inventory2));

        void Follow()
        {
            screen.Tap(Scenes.FindFirst<UIInventoryTutorial>()!.Next!);
            screen.Run(1);
            screen.Tap(Scenes.FindFirst<UIInventoryTutorial>()!.Next!);
            screen.Run(3);
        }
    }

    [Fact]
    public void WhoReadsByKeyIsLedThrough()
    {
        screen.Read("*AddInventoryItem red_glove 1 #glove", "*OpenInventoryTutorialStep1: What you find is kept here.", "*OpenInventoryTutorialStep2: Look at this one.",
            "*AddIdeaBoardItem name_tag #tag", "*OpenIdeaBoardTutorialStep1: It hangs on your board.", "*OpenIdeaBoardTutorialStep2: This one is new.", "Narrator: Two.");
        screen.Run(3);
        for (var presses = 0; presses < 10 && screen.Text != "Two."; presses++)
        {
            screen.World.Host.Press(Key.Enter);
            screen.Run(3);
        }
        Assert.Equal("Two.", screen.Text);
    }

    [Fact]
    public void WordsComeBeforeWhatTheyAreAbout()
    {
        screen.Read("Narrator: One.", "*OpenIdeaBoardTutorialStep3: Threads lead from one clue to the next.", "Narrator: Two.");
        Next("One.");
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<UITutorialView>() is not null));
        // Nobody passes by before the words stand.
        screen.Run(0.1f);
        screen.Tap();
        Assert.NotNull(Scenes.FindFirst<UITutorialView>());
        screen.Run(4);
        screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "things", "tutorial_words.png"));
        screen.Tap();
        Next("Two.");
        Assert.Null(Scenes.FindFirst<UITutorialView>());
        Assert.Empty(screen.World.Faults);
    }

    /// <summary>The idea board isn't open: nothing can be lit up.</summary>
    [Fact]
    public void AMissingTargetEndsTheTutorialAndTheLine()
    {
        screen.Read("Narrator: One.", "*OpenIdeaBoardTutorialStep2: Look at this one.", "Narrator: Two.");
        Next("One.");
        screen.Tap();
        screen.Run(5);
        screen.Tap();
        Next("Two.");
        Assert.True(PlayerDataManager.Instance.IsTutorialContains(TutorialID.IdeaBoard2));
    }

    /// <summary>The reader has already looked at it: there is nothing to light up, and the board that has opened costs no line.</summary>
    [Fact]
    public void AClueThatIsNoLongerNewCostsNoLine()
    {
        PlayerDataManager.Instance.SetTutorial(TutorialID.IdeaBoard1);
        screen.Read("*AddIdeaBoardItem suitcase #suitcase", "*OpenIdeaBoard (UnlockWhen suitcase_PlayEnd)", "*OpenIdeaBoardTutorialStep2: Look at this one.", "Narrator: One.", "Narrator: Two.");
        screen.Run(1);
        screen.Tap(screen.Shown<UIIdeaBoardBase>()!.Object.FindDeep("suitcase")!);
        screen.Run(2);
        screen.Tap(screen.Shown<UIIdeaBoardBase>()!.CloseBtn.Object);
        screen.Run(4);
        screen.Tap(Scenes.FindFirst<UITutorialView>()!.Next!);
        screen.Run(1);
        screen.Tap(screen.Shown<UIIdeaBoardBase>()!.CloseBtn.Object);
        screen.Run(2);
        Assert.Equal("One.", screen.Text);
    }

    /// <summary>The first step has the reader open it.</summary>
    [Theory]
    [InlineData(TutorialID.IdeaBoard1, "*AddIdeaBoardItem name_tag #tag", "*OpenIdeaBoardTutorialStep2: Look at this one.")]
    [InlineData(TutorialID.Inventory1, "*AddInventoryItem red_glove 1 #glove", "*OpenInventoryTutorialStep2: Look at this one.")]
    public void WhoLeftBetweenTwoStepsFindsOpenWhatTheSecondIsAbout(TutorialID first, string find, string explain)
    {
        PlayerDataManager.Instance.SetTutorial(first);
        screen.Read(find, explain, "Narrator: Two.");
        screen.Run(3);
        Assert.True(screen.Shown<UIIdeaBoardBase>() is not null || screen.Shown<UIInventoryViewModern>() is not null);
        Assert.Contains(UIChiefDirector.Instance!.Object.GetAllInChildren<Label>(), static label => label.Text == "Look at this one.");
    }

    [Fact]
    public void OneThatWasLeftKeepsNoOtherAway()
    {
        screen.Read("Narrator: One.", "*OpenIdeaBoardTutorialStep3: Threads lead from one clue to the next.");
        Next("One.");
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<UITutorialView>() is not null));
        TamberEventManager.Raise(new OnSwitchSceneEvent(ESceneType.Story, ESceneType.Lobby));
        Scenes.FindFirst<UITutorialView>()!.Object.Destroy();

        screen.Read("*AddInventoryItem red_glove 1 #glove", "Narrator: Two.", "*OpenInventoryTutorialStep1: What you find is kept here.", "Narrator: Three.");
        Next("Two.");
        screen.Run(0.5f);
        screen.Tap();
        Assert.True(screen.World.Host.RunUntil(static () => Scenes.FindFirst<UIInventoryTutorial>() is not null));
    }

    /// <summary>The menu has moved in a window of another shape, or has gone: there is always a next tap.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsLitUpIsFollowedUntilItIsGone(bool isGone)
    {
        screen.Read("*AddIdeaBoardItem name_tag #tag", "Narrator: One.", "*OpenIdeaBoardTutorialStep1: The board has a thread for each clue.", "Narrator: Two.");
        Next("One.");
        var button = Scenes.FindFirst<UIIdeaBoardMenu>()!.Object;
        var own = button.Add<Canvas>();
        // Most of the time it is out of sight.
        TamberEventManager.Raise(new HideBottomMenuEvent());
        screen.Run(1);
        screen.Tap();
        screen.Run(5);
        screen.Tap();
        screen.Run(1);
        if (isGone)
            button.Destroy();
        else
        {
            Screen.Resize(1080, 1500);
            button.Box.AnchoredPosition += new Vector2(-60, 90);
            screen.Run(0.3f);
            screen.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "things", "tutorial_moved.png"));
            var arrow = Scenes.FindFirst<UITutorialView>()!.Object.FindDeep("Arrow")!;
            Assert.Equal(button.Box.ToScreen(Vector2.Zero).X, arrow.Box.ToScreen(Vector2.Zero).X, 1f);
            Assert.InRange(arrow.Box.ToScreen(Vector2.Zero).Y - button.Box.ToScreen(Vector2.Zero).Y, 60, 160);
            screen.Tap(button);
            screen.Run(1);
            Assert.True(own.Alive() && !own.OverrideSorting);
            if (screen.Shown<UIIdeaBoardBase>() is { } board)
                screen.Tap(board.CloseBtn.Object);
        }
        Next("Two.");
        Assert.Null(Scenes.FindFirst<UITutorialView>());
    }

    private void Next(string text) => Assert.True(screen.World.Host.RunUntil(() => screen.Text == text), $"\"{screen.Text}\" in place of \"{text}\". {string.Join('\n', screen.World.Faults)}");
}
