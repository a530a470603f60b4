using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class SettingsTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static UserDataManager Settings => UserDataManager.Instance;

    private SceneObject Page => Scenes.FindFirst<UISubviewSettings>()!.Object;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void EverySwitchHoldsAfterARestart()
    {
        Open();
        screen.Save("settings");
        foreach (var row in (string[])["Sound", "Music", "Adult", "Adverts", "Events"])
            Tap(row);
        screen.Save("settings_off");
        LocalStorage.Flush();
        Settings.Clear();
        Assert.Equal((false, false, false, false), (Settings.IsSoundOn, Settings.IsMusicOn, Settings.IsAdultContentOn, Settings.IsAdOn));
        Assert.Equal((true, true, false), (Settings.IsNotificationOn, Settings.IsNotificationChapterUpdateOn, Settings.IsNotificationEventOn));

        // Only who says that he is an adult gets it back.
        Tap("Adult");
        screen.Tap<UIPopCommonWarning>("Cancel");
        screen.Run(0.5f);
        Assert.False(Settings.IsAdultContentOn);
        Tap("Adult");
        screen.Tap<UIPopCommonWarning>("DoubleOk");
        screen.Run(0.5f);
        Assert.True(Settings.IsAdultContentOn);
    }

    [Fact]
    public void ASwitchThatWasOffLightsUp()
    {
        Settings.SwitchMusic();
        Open();
        Tap("Music");
        screen.Run(0.5f);
        var light = Page.FindDeep("Music")!.FindDeep("On")!.Get<Image>()!;
        Assert.Equal(1, light.Color.A * light.Alpha);
    }

    [Fact]
    public void StoriesForAdultsLeaveTheLobbyWithTheirSwitch()
    {
        using var lobby = new LobbyRun();
        PlayerDataManager.Instance.AddVisitedStory("S003");
        Scenes.FindFirst<UIPageMeView>()!.InitView();
        Scenes.FindFirst<UIPageBookvaultView>()!.ToggleSort(1);
        GameConfigManager.Instance.GetStoryData("S003")!.AdultContent = true;
        Assert.NotEqual(0, Shown());
        SubviewManager.Instance!.LoadPanel<UISubviewSettings>(nameof(UISubviewSettings))!.Open();
        lobby.Run(0.6f);
        lobby.Tap<UISubviewSettings>("Adult");
        Assert.Equal(0, Shown());

        static int Shown() => Scenes.FindAll<UIBookCell>().Count(static cell => cell.storyCode == "S003" && cell.Object.ActiveInHierarchy);
    }

    [Fact]
    public void NotificationsFollowTheDevice()
    {
        Open();
        Tap("Notifications");
        Tap("Chapters");
        Assert.Equal((false, false, false), (Settings.IsNotificationOn, Settings.IsNotificationChapterUpdateOn, Settings.IsNotificationEventOn));
        screen.Save("settings_no_notifications");
        // Only another window was looked at, not the device's settings.
        GameLoop.SetFocus(false);
        GameLoop.SetFocus(true);
        Assert.False(Settings.IsNotificationOn);
        Assert.True(KindName().Color.A < 0.5f);
        Tap("Notifications");
        Assert.Equal(1, KindName().Color.A);
        Assert.Equal((true, true, true), (Settings.IsNotificationOn, Settings.IsNotificationChapterUpdateOn, Settings.IsNotificationEventOn));

        GameLoop.SetFocus(false);
        screen.World.Notifications.Permission = NotificationPermission.Denied;
        GameLoop.SetFocus(true);
        Assert.Equal((false, false, false), (Settings.IsNotificationOn, Settings.IsNotificationChapterUpdateOn, Settings.IsNotificationEventOn));
        Tap("Notifications");
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarning>());

        Label KindName() => Page.FindDeep("Events")!.FindDeep("Text")!.Get<Label>()!;
    }

    [Fact]
    public void WithoutAMailProgramThePlayerLearnsTheAddress()
    {
        Open();
        // One letter, also for who taps everything twice.
        screen.Tap(Page.FindDeep("Contact")!);
        screen.Run(0.2f);
        Tap("Contact");
        Assert.StartsWith("mailto:", Assert.Single(screen.World.Device.OpenedAddresses));
        Assert.Null(Scenes.FindFirst<UIPopCommonWarningMin>());

        screen.World.Device.OpensAddresses = false;
        Tap("Contact");
        var address = DataEntityManager.Instance.USER_FEEDBACK_EMAIL!;
        Assert.Contains(Scenes.FindFirst<UIPopCommonWarningMin>()!.Object.GetAllInChildren<Label>(), label => label.Text.Contains(address));
        Assert.Equal(address, screen.World.Device.Clipboard);
    }

    [Theory]
    [InlineData(NotificationPermission.Denied, true)]
    [InlineData(NotificationPermission.Allowed, false)]
    public void TheInvitationToRemindersLeadsToTheSwitchesThatAreOff(NotificationPermission permission, bool leads)
    {
        screen.World.Notifications.Permission = permission;
        WindowManager.Instance!.LoadPanel<UIPopNotification>(nameof(UIPopNotification))!.Open();
        screen.Run(0.5f);
        screen.Tap<UIPopNotification>("Allow");
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopNotification>());
        if (leads)
            Tap("Music");
        Assert.Equal(!leads, Settings.IsMusicOn);
    }

    [Fact]
    public void TheAccountGoesOnlyWithTheRightWordAndLeavesNothingHere()
    {
        LogUtil.InitializeFileLogging();
        Settings.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: false);
        Open();
        Settings.Save();
        LocalStorage.Flush();
        Preferences.SetText("whose", "the player's");
        Scenes.FindFirst<UISubviewSettings>()!.OpenDeleteAccountConfirmView();
        screen.Run(0.5f);
        screen.Save("deletion");
        screen.Tap<UIPopAccountDeletionConfirm>("Ok");
        screen.Run(0.8f);
        var word = Scenes.FindFirst<UIPopAccountDeletionConfirmStep2>()!.Object.FindDeep("Consent")!.Get<TextInput>()!;
        word.Text = "perhaps";
        screen.Tap<UIPopAccountDeletionConfirmStep2>("Ok");
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.Run(0.5f);
        var saves = Path.Combine(Storage.PersistentFolder, "LocalStorage");
        Assert.True(Directory.Exists(saves));

        word.Text = "DELETE";
        screen.Save("deletion_word");
        screen.Tap<UIPopAccountDeletionConfirmStep2>("Ok");
        screen.Run(0.5f);
        screen.Save("deletion_done");
        // What the game still holds in memory may not come back.
        Settings.Save();
        screen.Run(0.1f);
        LocalStorage.Flush();
        Assert.False(Directory.Exists(saves));
        Assert.False(Preferences.Has("whose"));
        Assert.Contains("Compte supprimé", Scenes.FindFirst<UIPopCommonWarningMin>()!.Object.GetAllInChildren<Label>().Select(static label => label.Text));
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        Assert.Empty(Directory.GetFiles(Path.Combine(Storage.PersistentFolder, "Logs")));
        Assert.Equal(0, GameLoop.ExitCode);
    }

    [Fact]
    public void ACodeByMailBindsTheAddressAndPaysOnce()
    {
        var before = PlayerDataManager.Instance.Diamond;
        WindowManager.Instance!.LoadPanel<UIPopBindEmail>(nameof(UIPopBindEmail))!.Open();
        screen.Run(0.5f);
        var address = $"reader{PlayerDataManager.Instance.UserId}-{Guid.NewGuid():N}"[..30] + "@example.org";
        screen.World.Host.Type(address);
        screen.Run(0.5f);
        screen.World.Host.Press(Key.Enter);
        screen.Run(0.5f);
        screen.Save("bind_email");
        // The code wants to be learnt.
        screen.Run(3);
        var letter = Scenes.FindFirst<UIPopCommonWarningMin>()!.Object.GetAllInChildren<Label>().Single(label => label.Text.Contains(address)).Text;
        var code = letter.Split("Your code is ")[1][..6];
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.Run(0.5f);
        screen.World.Host.Type(code.ToLowerInvariant());
        using (TestServer.LoseReplies())
        {
            screen.Tap<UIPopBindEmail>("Collect");
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        Assert.False(PlayerDataManager.Instance.HasBindEmail());
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(0.5f);
        screen.Tap<UIPopBindEmail>("Collect");
        screen.Run(1);
        Assert.True(PlayerDataManager.Instance.HasBindEmail());
        Assert.Equal(before + DataEntityManager.Instance.GetKVInt("BindEmailRewardDiamondCount"), PlayerDataManager.Instance.Diamond);
        Assert.Null(Scenes.FindFirst<UIPopBindEmail>());
    }

    [Fact]
    public void WithoutAnAnswerEnterSendsTheCodeAgain()
    {
        WindowManager.Instance!.LoadPanel<UIPopBindEmail>(nameof(UIPopBindEmail))!.Open();
        screen.Run(0.5f);
        screen.World.Host.Type($"reader{Guid.NewGuid():N}@example.org");
        screen.Run(0.5f);
        var take = Scenes.FindFirst<UIPopBindEmail>()!.Object.FindDeep("Collect")!.Get<Button>()!;
        using (TestServer.LoseReplies())
        {
            screen.World.Host.Press(Key.Enter);
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        Assert.False(take.Interactable);
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        // The letter has come all the same.
        screen.Run(4);
        Scenes.FindFirst<UIPopCommonWarningMin>()?.Close();
        screen.Run(1);
        screen.World.Host.Press(Key.Enter);
        screen.Run(1);
        Assert.True(take.Interactable);
        // No code goes to another address yet, and the first one stays good.
        var address = Scenes.FindFirst<UIPopBindEmail>()!.Object.FindDeep("Address")!.Get<TextInput>()!;
        var first = address.Text;
        address.Text = "other@example.org";
        screen.World.Host.Press(Key.Enter);
        screen.Run(1);
        Assert.False(take.Interactable);
        address.Text = first;
        Assert.True(take.Interactable);
    }

    [Fact]
    public void AGiftCodePaysOnce()
    {
        var before = PlayerDataManager.Instance.Diamond;
        Redeem();
        screen.Save("gift_code_reward");
        Assert.Equal(before + 20, PlayerDataManager.Instance.Diamond);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(2);
        Assert.Null(Scenes.FindFirst<UIPopRedemptionCodeView>());
        Redeem();
        screen.Save("gift_code_used");
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarningMin>());
        Assert.Equal(before + 20, PlayerDataManager.Instance.Diamond);

        void Redeem()
        {
            WindowManager.Instance!.LoadPanel<UIPopRedemptionCodeView>("UIPopRedemptionCodeView")!.Open();
            screen.Run(0.5f);
            screen.Save("gift_code");
            screen.World.Host.Type(" lantern ");
            screen.Tap<UIPopRedemptionCodeView>("Ok");
            screen.Run(0.6f);
        }
    }

    [Fact]
    public void StoriesReadLatelyStay()
    {
        foreach (var code in (string[])["OLD", "EDGE", "NEW"])
            PlayerDataManager.Instance.AddVisitedStory(code);
        var read = Settings.StoryLastReadTimeRecords!;
        var week = 7 * 86400;
        (read["OLD"], read["EDGE"], read["NEW"]) = (TimeUtil.Timestamp - 2 * week, TimeUtil.Timestamp - week, TimeUtil.Timestamp - week + 3600);
        Assert.Equal(["NEW"], UIPopCleanCache.GetReservedStoryCodes(CleanCacheType.Time));
        Assert.Equal("NEW", UIPopCleanCache.GetReservedStoryCodes(CleanCacheType.Order)[0]);

        WindowManager.Instance!.LoadPanel<UIPopCleanCache>(nameof(UIPopCleanCache))!.Open();
        screen.Run(0.5f);
        screen.Save("clean_cache");
        screen.Tap<UIPopCleanCache>("Order");
        screen.Run(1);
        screen.Save("clean_cache_nothing");
        screen.Tap<UIPopCleanCacheTips>("Ok");
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopCleanCacheTips>());
    }

    [Fact]
    public void ALanguageIsAskedForAndChosen()
    {
        WindowManager.Instance!.LoadPanel<UIPopSystemChangeLanguage>("UIPopSystemChangeLanguageV2")!.Open();
        screen.Run(0.5f);
        screen.Save("language");
        screen.Tap<UIPopSystemChangeLanguage>("De");
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.Run(0.5f);
        screen.Tap<UIPopSystemChangeLanguage>("Fr");
        screen.Tap<UIPopSystemChangeLanguage>("Ok");
        screen.Run(0.5f);
        screen.Save("language_question");
        Assert.Equal(ELanguageCode.En, DataEntityManager.Instance.LanguageCode);
        screen.Tap<UIPopLanguageTip>("Ok");
        Assert.Equal((int)ELanguageCode.Fr, Settings.LanguageCode);
    }

    [Fact]
    public void ALongTextOpensAgainWithoutBeingLoadedAnew()
    {
        Open();
        Tap("Privacy");
        screen.Run(0.5f);
        screen.Tap<UISubviewPolicy>("Back");
        screen.Run(0.5f);
        foreach (var time in (string[])["terms", "terms_again"])
        {
            Tap("Terms");
            screen.Run(0.5f);
            screen.Save(time);
            var page = Scenes.FindAll<UISubviewService>().Single(static page => page is not UISubviewPolicy);
            screen.Tap(page.Object.FindDeep("Back")!);
            screen.Run(0.5f);
            Assert.True(page.Alive());
            Assert.Null(WindowManager.Instance!.OpeningWindow);
        }
    }

    private void Open()
    {
        SubviewManager.Instance!.LoadPanel<UISubviewSettings>(nameof(UISubviewSettings))!.Open();
        screen.Run(0.6f);
    }

    private void Tap(string row)
    {
        screen.Tap(Page.FindDeep(row)!);
        screen.Run(0.5f);
    }
}
