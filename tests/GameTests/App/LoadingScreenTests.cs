using Fablet.Engine;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>What shows while the game, or a story, gets ready.</summary>
public sealed class LoadingScreenTests
{
    [Fact]
    public void TheReaderSeesHowMuchIsStillToCome()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        // The start stands still at the first question to the content host.
        var mayGoOn = new TaskCompletionSource<bool>();
        game.Server.Obstacle = http => http.Request.Path.Value!.Contains("manifest.1") ? mayGoOn.Task : Task.FromResult(false);
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.FetchResourceManifest);
        game.World.Host.Run(1);
        var screen = Scenes.FindFirst<UILoadingScene>()!;
        Assert.Matches(@"^v\d+\.\d+\.\d+\.0/1$", screen.Object.FindDeep("Short")!.GetInChildren<Label>()!.Text);
        Save(game, "start");
        Tap(game, screen.Object.FindDeep("Short")!);
        Assert.Equal(game.World.Device.DeviceId, Platform.Current.Clipboard);
        screen.Object.FindDeep("Size")!.SetActive(true);
        Quorvel.TamberEventManager.Raise(new LoadingSceneProcessUpdateEvent(3.14f, 20));
        Save(game, "start_download");
        mayGoOn.SetResult(false);
        game.ReadUntil(static () => GameRun.IsInLobby);

        var arrives = new TaskCompletionSource<bool>();
        game.Server.Obstacle = http => http.Request.Path.Value!.Contains("s007_fox") ? arrives.Task : Task.FromResult(false);
        ((LobbyScene)BaseOrvaneScene.CurrentScene!).DirectEnterStory("S007");
        game.ReadUntil(static () => StoryLoading.Instance.DownloadProgress > 0.5f);
        game.World.Host.Run(6);
        Save(game, "story_download");
        Assert.Matches(@"^[1-9]\d%$", Scenes.FindFirst<UISceneLoading>()!.Object.FindDeep("Percent")!.Get<Label>()!.Text);
        Scenes.FindFirst<UISceneLoading>()!.OnFeedbackBtn();
        game.World.Host.Run(1);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonFeedback>());
        arrives.SetResult(false);
        game.ReadUntil(static () => StoryLoading.Instance.Status == EStoryLoadingStatus.End);
        game.World.Host.Run(3);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonFeedback>());
        game.World.Host.Press(Key.Escape);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);
    }

    /// <summary>Pressed twice it would end the game.</summary>
    [Fact]
    public void EscapeTurnsBackOnTheWayIntoAStory()
    {
        using var game = new GameRun();
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        game.Server.Obstacle = async http => http.Request.Path.Value!.Contains("s007_fox") && await Task.Delay(Timeout.Infinite, http.RequestAborted).ContinueWith(static _ => true);
        ((LobbyScene)BaseOrvaneScene.CurrentScene!).DirectEnterStory("S007");
        game.ReadUntil(static () => StoryLoading.Instance.Status == EStoryLoadingStatus.Download);
        game.World.Host.Press(Key.Escape);
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    [Fact]
    public void WhoWritesToUsAtTheLastMomentCanFinish()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.End);
        Scenes.FindFirst<UILoadingScene>()!.OnFeedbackBtn();
        game.World.Host.Run(5);
        Assert.False(GameRun.IsInLobby);
        Tap(game, Scenes.FindFirst<UIPopCommonFeedback>()!.Object.FindDeep("Back")!);
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    [Fact]
    public void ALogoComesStaysAndGoes()
    {
        using var world = new GameWorld();
        var logo = new SceneObject("Logo");
        var light = logo.Add<CanvasGroup>();
        var splash = logo.Add<UISplashGameLogo>();
        FieldPlan.Of(typeof(UISplashGameLogo)).Find("canvasGroup")!.Set(splash, light);
        splash.StartRoutine(splash.Splash());
        var seen = new List<float>();
        for (var i = 0; i < 9; i++, world.Host.Run(0.25f))
            seen.Add(light.Alpha);
        Assert.Equal(0, seen[0]);
        Assert.Equal([1, 1, 1], seen[3..6]);
        Assert.False(logo.ActiveSelf);
    }

    private static void Tap(GameRun game, SceneObject button)
    {
        game.World.Host.Tap(button.Box.ToScreen(button.Box.Area.Center));
        game.World.Host.Run(0.3f);
    }

    private static void Save(GameRun game, string name)
    {
        Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "server"));
        game.World.Host.Step();
        game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "server", $"loading_{name}.png"));
    }
}
