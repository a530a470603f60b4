using Fablet.Engine;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.Loading;
using Quorvel.Login;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>The way into the game when something comes between.</summary>
public sealed class StartTests
{
    [Fact]
    public void WithItsFilesBackTheGameStartsAtATap()
    {
        using var game = new GameRun(without: ["_$ui"], language: "fr-FR");
        game.ReadUntil(static () => GameRun.IsTold);
        var notice = Scenes.FindRoot("StartupNotice")!;
        Assert.Equal("Réessayer", notice.FindDeep("Answer")!.GetInChildren<Label>()!.Text);
        // What the player once chose counts for more than the device.
        Upstairs.Game.Language = ELanguageCode.En;
        game.World.Host.Press(Key.Enter);
        game.ReadUntil(() => !notice.Alive() && GameRun.IsTold);
        Assert.Equal("Try again", Scenes.FindRoot("StartupNotice")!.FindDeep("Answer")!.GetInChildren<Label>()!.Text);
        Storage.PackagedFolder = ProjectFolder.PackagedContent;
        Tap(game, Scenes.FindRoot("StartupNotice")!.FindDeep("Answer")!);
        game.ReadUntil(() => game.Pages.Count > 0);
    }

    [Fact]
    public void AFullDiskIsToldBeforeThereIsAnInterface()
    {
        using var game = new GameRun(freeMegabytes: 99);
        game.ReadUntil(static () => GameRun.IsTold);
        game.World.Device.FreeMegabytes = 100;
        game.World.Host.Run(0.7f);
        Tap(game, WindowManager.Instance!.GetParent()!.FindDeep("SingleOk")!);
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>Where the law wants players to be asked before adverts know them.</summary>
    [Fact]
    public void TheQuestionAboutAdvertsHoldsTheFirstStartOnly()
    {
        using var game = new GameRun(isFirstStart: true);
        (DeviceAdverts.Supply, DeviceAdverts.ConsentApplies) = (AdvertSupply.House, true);
        game.ReadUntil(static () => Scenes.FindFirst<MonetizationPolicyControl>() is not null && GameLoading.Instance.Status == ELoadingStatus.WaitPopClose);
        game.World.Host.Run(3);
        Assert.Equal(ELoadingStatus.WaitPopClose, GameLoading.Instance.Status);
        game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "events", "consent_form.png"));
        Tap(game, Scenes.FindFirst<UIPopCommonWarning>()!.Object.FindDeep("SingleOk")!);
        game.World.Host.Run(0.5f);
        Tap(game, Scenes.FindFirst<MonetizationPolicyControl>()!.Object.FindDeep("Policy")!);
        game.World.Host.Run(1);
        Assert.NotNull(Scenes.FindFirst<UISubviewPolicy>());
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(1);
        Tap(game, Scenes.FindFirst<MonetizationPolicyControl>()!.Object.FindDeep("Agree")!);
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.True(DeviceAdverts.HasUserConsent);

        game.Restart();
        DeviceAdverts.Supply = AdvertSupply.House;
        game.ReadUntil(static () => DeviceAdverts.HasUserConsent == true && GameLoading.Instance.Status == ELoadingStatus.End);
        Assert.Null(Scenes.FindFirst<MonetizationPolicyControl>());
        Assert.Null(Scenes.FindFirst<UIPopCommonWarning>());
    }

    /// <summary>The device's id was damaged together with its copy. Once the server's token has helped, the new id leads to the player, too.</summary>
    [Fact]
    public void APlayerIsKnownByTheTokenWhenTheDeviceHasForgottenItself()
    {
        using var game = new GameRun();
        var player = LogIn();
        Assert.NotEqual(0, player);
        game.World.Device.NewDeviceId = "another";
        for (var start = 0; start < 2; start++)
        {
            game.Restart();
            Assert.Equal(player, LogIn());
        }
        // Worth nothing to this server, and then nobody is asked before a new player begins.
        LoginManager.IDToken = "guess";
        game.World.Device.NewDeviceId = "third";
        game.Restart();
        Assert.NotEqual(player, LogIn());

        int LogIn()
        {
            game.ReadUntil(static () => PlayerDataManager.Instance.IsValid() || GameRun.IsTold);
            return PlayerDataManager.Instance.UserId;
        }
    }

    /// <summary>Who turns back on the way into a story leaves no loading behind, and can go in again.</summary>
    [Fact]
    public void ALoadingCanBeLeft()
    {
        using var game = new GameRun();
        game.ReadUntil(static () => Scenes.FindFirst<UISceneLoading>() is not null);
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false); // dropped: one change at a time
        Scenes.FindFirst<UISceneLoading>()!.OnHomeBtn();
        game.World.Host.Step();
        Assert.Null(Scenes.FindFirst<UISceneLoading>());
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.Null(Scenes.FindFirst<UISceneLoading>());
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void ANewPlayerIsLedIntoTheStoryOfTheLinkThatBroughtThemHere()
    {
        using var game = new GameRun();
        game.Reader.Enabled = false;
        MarketingManager.OnStoryMarketingDeeplinkActivated(new Uri("fablet://open?v=S005"), new Dictionary<string, string?> { ["v"] = "S005" });
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading);
        Assert.Equal("S005", StoryDirector.Instance.StoryCode);
        Assert.Empty(game.World.Faults);
    }

    [Fact]
    public void AWindowThatOpensWideShowsTheWholeHeight()
    {
        using var game = new GameRun();
        game.ReadUntil(static () => UIChiefDirector.HasInstance());
        // By now the window has opened.
        Screen.Resize(620, 1000);
        game.World.Host.Step();
        Assert.Equal(1920, UIChiefDirector.Instance!.overlay.CanvasTrans.Box.Height, 1f);
    }

    private static void Tap(GameRun game, SceneObject button) => game.World.Host.Tap(button.Box.ToScreen(button.Box.Area.Center));
}
