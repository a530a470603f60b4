using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Loading;
using Quorvel.Login;
using Quorvel.MailSystem;
using Quorvel.RedpointSystem;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Request;

namespace Fablet.GameTests;

/// <summary>An account elsewhere is bound from the player's own page.</summary>
public sealed class SignInTests
{
    [Fact]
    public void SigningInIsRewardedOnceAndStartsTheGameAnew()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        OpenSignIn(game);
        var purse = PlayerDataManager.Instance.GetItemCount(Item.Diamond);
        Save(game, "open");

        Tap(game, "Google");
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarningMin>());
        Save(game, "terms");
        Tap(game, "SingleOk");
        Tap(game, "Agree");
        Tap(game, "Google");
        Save(game, "provider");
        Tap(game, "Cancel");
        Assert.True(Scenes.FindFirst<UILoginScene>()!.Object.FindDeep("Ways")!.ActiveInHierarchy);

        Tap(game, "Google");
        var provider = Scenes.FindFirst<UIPopDeviceAccount>()!.Object;
        provider.GetInChildren<TextInput>()!.Text = " ";
        Assert.False(provider.FindDeep("SignIn")!.Get<Button>()!.Interactable);
        provider.GetInChildren<TextInput>()!.Text = "Ada";
        Tap(game, "SignIn");
        game.ReadUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        game.World.Host.Run(1);
        Save(game, "reward");
        Tap(game, Scenes.FindFirst<UIPopCommonReward>()!.Object.GetInChildren<Button>()!.Name);
        game.ReadUntil(static () => BaseOrvaneScene.CurrentSceneType == ESceneType.Loading);
        game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.Equal((ELoginType.Google, "Ada", purse + 20), (PlayerDataManager.Instance.LoginType, PlayerDataManager.Instance.UserName, PlayerDataManager.Instance.GetItemCount(Item.Diamond)));
        Assert.True(PlayerDataManager.Instance.IsSocialLoginRewardClaimed());
        // Only a diamond card pays day by day.
        game.World.Device.Elapsed += 2 * 86_400_000L;
        var isAnswered = false;
        MailManager.Instance.GetAllMails(() => isAnswered = true, null);
        game.ReadUntil(() => isAnswered);
        Assert.DoesNotContain(MailManager.Instance.Mails, static mail => mail.Source == EMailSource.DiamondCard);
        ShowMe(game);
        Save(game, "me");
        Assert.True(Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("LoginType")!.FindDeep("Google")!.ActiveInHierarchy);

        // Out again, after two questions.
        Tap(game, "Login");
        Tap(game, "DoubleOk");
        Save(game, "out");
        Assert.Equal(ELoginType.Google, PlayerDataManager.Instance.LoginType);
        Tap(game, "DoubleOk");
        game.ReadUntil(static () => GameRun.IsInLobby && PlayerDataManager.Instance.LoginType == ELoginType.Device);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>The account has been read on another device meanwhile.</summary>
    [Fact]
    public void AnEndedSessionCanBeBegunAnew()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        ShowMe(game);
        var player = PlayerDataManager.Instance.UserId;
        RequestManager.Instance.GetRequestModel().CommonData!.Token = "of yesterday";
        MailManager.Instance.GetAllMails(null, null);
        game.ReadUntil(static () => Scenes.FindFirst<UIPopSessionFailedWarning>() is not null);
        game.World.Host.Run(0.6f);
        Save(game, "elsewhere");
        Tap(game, "Again");
        game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.Equal(player, PlayerDataManager.Instance.UserId);
        var mails = 0;
        MailManager.Instance.GetAllMails(() => mails = MailManager.Instance.Mails.Count, null);
        game.ReadUntil(() => mails > 0);
    }

    /// <summary>Another device has taken the account while the game was on its way somewhere. No second try could help.</summary>
    [Theory]
    [InlineData("start")]
    [InlineData("story")]
    [InlineData("reading")]
    public void OnTheWayALostSessionIsAllThatIsTold(string way)
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        if (way == "start")
        {
            game.Restart();
            game.Reader.Enabled = false;
            game.ReadUntil(static () => GameLoading.Instance.Status >= ELoadingStatus.FetchPlayerBaseInfo);
        }
        else
            OrvaneSceneDirector.Instance.DirectEnterStory("S005", EnterStorySource.page_discover);
        if (way == "reading")
            game.ReadUntil(IsInStory);
        RequestManager.Instance.GetRequestModel().CommonData!.Token = "of yesterday";
        // Turning to another window uploads what was read.
        GameLoop.SetFocus(way != "reading");
        game.ReadUntil(static () => Scenes.FindFirst<UIPopSessionFailedWarning>() is not null);
        GameLoop.SetFocus(true);
        game.World.Host.Run(3);
        Save(game, $"elsewhere_{way}");
        Assert.Null(Scenes.FindFirst<UIPopCommonWarningMin>());
        Tap(game, "Again");
        game.ReadUntil(static () => RequestManager.Instance.GetRequestModel().CommonData!.Token is { Length: > 0 } token && token != "of yesterday");
        game.ReadUntil(() => GameLoading.Instance.Status == ELoadingStatus.End && (way == "reading" ? IsInStory() : GameRun.IsInLobby || IsInStory()));

        static bool IsInStory() => BaseOrvaneScene.CurrentSceneType == ESceneType.Story && !OrvaneSceneDirector.Instance.SceneIsLoading;
    }

    [Fact]
    public void WhoStaysIsNotSignedInAsSomebodyElse()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        BindToAnother(game, "Bob");
        OpenSignIn(game);
        SignInProvider.Ask = static (_, answer) => answer("Bob");
        Tap(game, "Agree");
        Tap(game, "Facebook");
        game.ReadUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        game.World.Host.Run(0.6f);
        Assert.True(FacebookLoginUtility.IsLoginValid());
        Tap(game, "Cancel");
        Assert.False(FacebookLoginUtility.IsLoginValid());
    }

    /// <summary>The line breaks between the account and its diamonds.</summary>
    [Fact]
    public void WhoMissedTheBonusCanSignOut()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        OpenSignIn(game);
        SignInProvider.Ask = static (_, answer) => answer("Ada");
        game.Server.Obstacle = static http =>
        {
            var isBonus = http.Request.Path.Value!.Contains("AddItems");
            if (isBonus)
                http.Abort();
            return Task.FromResult(isBonus);
        };
        Tap(game, "Agree");
        Tap(game, "Google");
        game.ReadUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        game.World.Host.Run(0.7f);
        Tap(game, "SingleOk");
        Scenes.FindFirst<UILoginScene>()!.Close();
        game.World.Host.Run(1);
        Tap(game, "Login");
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarningMax>());
    }

    /// <summary>Neither providers nor mail nor a store are there. The testers' tools are, if it says so.</summary>
    [Fact]
    public void AServerForManyPlayersPromisesOnlyWhatItHas()
    {
        GameServerAddress.IsShared = true;
        try
        {
            using var game = new GameRun(540, 960, isDebug: true);
            game.Reader.Enabled = false;
            game.ReadUntil(static () => GameRun.IsInLobby);
            Assert.True(RuntimeIndicator.EnableIndicator);
            ShowMe(game);
            Save(game, "shared");
            Assert.False(Scenes.FindFirst<UIPageMeView>()!.Object.FindDeep("Login")!.ActiveInHierarchy);
            TamberEventManager.Raise(new SwitchToPageEvent(2));
            game.World.Host.Run(1);
            Assert.False(Scenes.FindFirst<UIPageEventsView>()!.Object.FindDeep("UIEventBindEmail")!.ActiveSelf);
            Assert.True(ActivitiesManager.Instance.IsLimitedPackActive());
            Assert.Equal(0, RedpointManager.Instance.LimitedPackClick());
            UIPopStore.OpenAt(Item.Diamond);
            game.World.Host.Run(1);
            Assert.Equal("Not sold here", Scenes.FindFirst<UIPopStore>()!.Object.FindDeep("Buy")!.GetInChildren<Label>()!.Text);
            UISubviewVIPIntroduction.OpenAsPopup();
            game.World.Host.Run(1);
            var card = Scenes.FindFirst<UISubviewVIPIntroduction>()!.Object;
            Save(game, "shared_card");
            Assert.Equal("Not sold here", card.FindDeep("Price")!.Get<Label>()!.Text);
            // Nothing stays open where the button was.
            Assert.InRange(card.FindDeep("Sheet")!.Box.Height + card.FindDeep("Cards")!.Box.OffsetMin.Y - card.FindDeep("Terms")!.Box.OffsetMax.Y, 0, 60);
            // Tickets aren't sold either, but one is free.
            WindowManager.Instance!.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket))!.Open();
            game.World.Host.Run(1);
            Tap(game, "Buy");
            Assert.True(Focus.IsReachable(Scenes.FindFirst<UIPopNotEnoughTicket>()!.Object.FindDeep("Watch")!.Get<Button>()!));
            WindowManager.Instance!.DestroyAllWindow();
            WindowManager.Instance.LoadPage<UISubviewInviteFriends>()!.Open();
            game.World.Host.Run(1);
            Save(game, "shared_friends");
            Assert.Single(Scenes.FindFirst<UISubviewInviteFriends>()!.Object.GetAllInChildren<UIInviteFriendsTaskCell>(), static task => task.Object.ActiveSelf);
        }
        finally
        {
            GameServerAddress.IsShared = false;
        }
    }

    private static void BindToAnother(GameRun game, string name)
    {
        var (id, token, _) = game.Server.SignIn(ELoginType.Facebook, name).GetAwaiter().GetResult();
        TestServer.Ask(new SimplePlayerModel { UserId = 50 }, new RqBindAccountModel { LoginType = ELoginType.Facebook, LoginId = id, SocialData = new FacebookData { AccessToken = token } }, game.Server);
    }

    private static void OpenSignIn(GameRun game)
    {
        game.ReadUntil(static () => GameRun.IsInLobby);
        ShowMe(game);
        Tap(game, "Login");
    }

    private static void ShowMe(GameRun game)
    {
        WindowManager.Instance!.DestroyAllWindow();
        game.World.Host.Run(0.5f);
        TamberEventManager.Raise(new SwitchToPageEvent(3));
        game.World.Host.Run(1);
    }

    private static void Tap(GameRun game, string name)
    {
        var button = UIChiefDirector.Instance!.Object.GetAllInChildren<Selectable>().Last(part => part.Name == name && part.ActiveAndEnabled);
        game.World.Host.Tap(button.Object.Box.ToScreen(button.Object.Box.Area.Center));
        game.World.Host.Run(0.7f);
    }

    private static void Save(GameRun game, string name)
    {
        Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "server"));
        game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "server", $"signin_{name}.png"));
    }
}
