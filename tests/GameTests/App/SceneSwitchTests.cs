using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Impatient readers go to and fro, and tap meanwhile.</summary>
public sealed class SceneSwitchTests
{
    [Fact]
    public void AHundredChangesOfSceneLeaveOneSceneAndNoMemory()
    {
        using var game = new GameRun();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        var chance = new Random(20261223);
        var changes = 0;
        TamberEventManager.AddListener<OnSwitchSceneEvent>(_ => changes++);
        var (parts, megabytes) = (new List<string>(), 0L);
        for (var i = 1; i <= 100; i++)
        {
            Change(chance);
            for (var frames = chance.Next(60); frames > 0; frames--)
            {
                if (chance.Next(4) == 0)
                    game.World.Host.Tap(new Vector2(chance.Next(Screen.Width), chance.Next(Screen.Height)));
                else
                    game.World.Host.Step(0.05f);
                Thread.Sleep(1);
            }
            if (i is 20 or 100)
            {
                OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
                game.ReadUntil(static () => GameRun.IsInLobby);
                WindowManager.Instance!.DestroyAllWindow();
                game.World.Host.Run(2);
                // The next popup of the evening may have come.
                WindowManager.Instance.DestroyAllWindow();
                game.World.Host.Step();
                GC.Collect();
                GC.WaitForPendingFinalizers();
                // The lobby itself grows with the stories that were tapped.
                var lobby = Assert.Single(Scenes.FindAll<UILobbyScene>());
                // Its bar hides under some popups, and comes back a moment after them.
                var bar = Scenes.FindFirst<UITopBar>()?.Object.GetAllInChildren<Component>() ?? [];
                var others = Scenes.FindAll<Component>().Except(lobby.Object.GetAllInChildren<Component>()).Except(bar);
                var now = others.Select(static part => $"{part.Object.Name} {part.GetType().Name}").ToList();
                var used = GC.GetTotalMemory(forceFullCollection: true) >> 20;
                if (i == 20)
                    (parts, megabytes) = (now, used);
                else
                {
                    parts.ForEach(part => now.Remove(part));
                    Assert.True(now.Count <= 3, "Left over: " + string.Join(", ", now));
                    Assert.InRange(used, 0, megabytes + 16);
                }
            }
        }
        Assert.InRange(changes, 50, 110);
        Assert.Single(Scenes.FindAll<BaseOrvaneScene>());
        Assert.Null(Scenes.FindFirst<UISceneLoading>());
        Assert.DoesNotContain(game.World.Lines, static line => line.Level == LogLevel.Exception);
        // Everything still answers.
        game.Reader.Enabled = true;
        game.ReadUntil(() => game.Pages.Count > 0);
    }

    /// <summary>The way back from a story that can't be loaded is open at any moment.</summary>
    [Fact]
    public void AChangeThatIsBrokenOffLeavesNothingOnScreen()
    {
        using var game = new GameRun();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        for (var frames = 0; frames < 5; frames++)
        {
            OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
            for (var i = 0; i < frames; i++)
                game.World.Host.Step();
            OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
            game.ReadUntil(static () => GameRun.IsInLobby);
            game.World.Host.Run(1);
            Assert.Equal((1, 1), (Scenes.FindAll<UILobbyScene>().Count, Scenes.FindAll<UITopBar>().Count));
        }
    }

    [Fact]
    public void WhoAsksForAnotherStoryMeanwhileGetsTheFirst()
    {
        using var game = new GameRun();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        OrvaneSceneDirector.Instance.SwitchToStory("S002", EnterStorySource.deeplink);
        game.World.Host.Run(0.1f);
        OrvaneSceneDirector.Instance.SwitchToStory("S003", EnterStorySource.deeplink);
        game.ReadUntil(static () => !OrvaneSceneDirector.Instance.SceneIsLoading);
        Assert.Equal((ESceneType.Story, "S002"), (BaseOrvaneScene.CurrentSceneType, StoryDirector.Instance.StoryCode));
        Assert.DoesNotContain("S003", PlayerDataManager.Instance.VisitedStories);
    }

    /// <summary>Popups end with their story, and with the start of the game.</summary>
    [Fact]
    public void NothingLiesOverTheLobbyThatItDoesNotKnow()
    {
        using var game = new GameRun(540, 960);
        game.ReadUntil(() => game.Pages.Count > 0);
        game.Reader.Enabled = false;
        WindowManager.Instance!.OpenPanel(nameof(UIPopCommonFeedback));
        StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
        game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.Null(Scenes.FindFirst<UIPopCommonFeedback>());

        game.Restart();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => WindowManager.Instance is not null);
        var notice = UIPopCommonWarningMin.AboutNetwork()!;
        notice.Open();
        game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.False(notice.Alive());
    }

    /// <summary>The page that a cover flies to may be gone when it arrives.</summary>
    [Fact]
    public void ACoverThatArrivesNowhereGoes()
    {
        using var lobby = new LobbyRun();
        var cover = Scenes.FindAll<UIBookCell>().First(static cell =>
            cell.Object.ActiveInHierarchy && PointerRouter.HitTest(cell.Object.Box.ToScreen(cell.Object.Box.Area.Center)) is not null);
        lobby.Tap(cover.Object, 0.1f);
        var way = UIChiefDirector.Instance!.overlay.SafeRoot;
        var flying = way.Children.Count();
        Assert.True(FullScreenLock.IsLocked);
        WindowManager.Instance!.DestroyAllWindow();
        lobby.Run(1);
        Assert.Equal((flying - 1, null, false), (way.Children.Count(), WindowManager.Instance.OpeningWindow, FullScreenLock.IsLocked));
    }

    private static void Change(Random chance)
    {
        if (Scenes.FindFirst<UISceneLoading>() is { } loading && chance.Next(3) == 0)
            loading.OnHomeBtn();
        else if (BaseOrvaneScene.CurrentScene is LobbyScene lobby && lobby.Alive())
            lobby.DirectEnterStory(chance.Next(2) == 0 ? "S001" : "S005");
        else
            StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
    }
}
