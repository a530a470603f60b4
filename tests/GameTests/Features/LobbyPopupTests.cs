using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class LobbyPopupTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    /// <summary>When the connection goes, all calls that are under way fail.</summary>
    [Fact]
    public void ALostConnectionIsToldOnce()
    {
        for (var call = 0; call < 3; call++)
            RequestManager.NetworkErrorWarning(EErrorType.Network);
        screen.Run(1);
        Assert.Single(Scenes.FindAll<UIPopCommonWarningMin>()).Close();
        screen.Run(1);
        RequestManager.NetworkErrorWarning(EErrorType.Network);
        Assert.Single(Scenes.FindAll<UIPopCommonWarningMin>());
    }

    [Fact]
    public void PressedTwiceEscapeClosesOneWindow()
    {
        _ = AndroidApplication.Instance;
        for (var window = 0; window < 2; window++)
            WindowManager.Instance!.LoadPanel<UIPopRedemptionCodeView>(nameof(UIPopRedemptionCodeView))!.Open();
        CloseBoth();
        // They don't wait there, but open each other.
        for (var gift = 0; gift < 2; gift++)
            UIPopCommonReward.PopReward([new(Item.Diamond, 5)], null, null);
        CloseBoth();
        // The page below has been read, but it isn't meant.
        WindowManager.Instance!.LoadPage<UISubviewSettings>()!.Open();
        screen.Run(1);
        WindowManager.Instance.LoadPanel<UIPopRedemptionCodeView>(nameof(UIPopRedemptionCodeView))!.Open();
        CloseBoth();

        void CloseBoth()
        {
            screen.Run(1);
            foreach (var (seconds, left) in new[] { (0.15f, 1), (1, 1), (0, 0) })
            {
                screen.World.Host.Press(Key.Escape);
                Assert.Equal(left, WindowManager.Instance!.PopupCount);
                screen.Run(seconds);
            }
        }
    }

    /// <summary>Nobody's place is safe when another save is lost.</summary>
    [Fact]
    public void OfSeveralDamagedSavesTheWorstIsTold()
    {
        SaveTrouble.TellRepaired();
        SaveTrouble.TellLost();
        SaveTrouble.TellRepaired();
        TamberEventManager.Raise(new InStoryEvent());
        screen.Run(1);
        Assert.Equal("A save is damaged", Assert.Single(Scenes.FindAll<UIPopCommonWarningMin>()).Object.FindDeep("Title")!.Get<Label>()!.Text);
    }

    [Fact]
    public void WhatWaitsForThePlayerComesInTurn()
    {
        LoginTimeManager.Instance.Touch();
        Player.Init(new PlayerModel
        {
            AssetModule = new AssetModule(),
            LifecycleModule = new LifecycleModule { FirstLoginTime = TimeUtil.MilliTimestamp - 86_400_000, LastLoginTime = TimeUtil.MilliTimestamp, TotalLoginDays = 2, DailyLoginTimes = 1 },
            RegisterAppVersion = Server.Models.Data.Version.V2_1_0,
        });
        SignInRuns();
        DataEntityManager.Instance.ActivityPiggyBank.Clear();
        Player.AddVisitedStory("S001");
        Player.InitStory("S001");
        // Nothing comes by itself before a first chapter has ended, and then never more than two windows.
        Assert.Empty(EnterLobby());
        Player.GetStoryBrief("S001")!.CompletedChapterList = [1];
        Assert.Equal(["UIPopSignInSevenDays", "UIPopNewHandDayReward"], EnterLobby());
        // What was only looked at is offered again on another day.
        screen.World.Device.DeviceCountry = "BR";
        Assert.Equal(["UIPopCalendarReward", "UIPopBindEmail"], EnterLobby());
        Assert.Empty(EnterLobby());
        screen.World.Device.Elapsed += 86_400_000;
        Assert.Equal(["UIPopSignInSevenDays", "UIPopNewHandDayReward"], EnterLobby());
        // Its gift has been taken on the page of events.
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(Player.GetCurrentDay());
        Assert.Equal(["UIPopBindEmail"], EnterLobby());
        // Who comes from a second chapter without diamonds gets an offer, and is asked how the game is.
        Player.GetStoryBrief("S001")!.CompletedChapterList = [1, 2];
        LobbyScene.IsFromStory = true;
        Assert.Equal(["UIPopPackage", "UIPopRateUs"], EnterLobby());
    }

    [Fact]
    public void TheCalendarOpensOnceADayForEachPlayerOfTheDevice()
    {
        LoginTimeManager.Instance.Touch();
        foreach (var user in (int[])[601, 602])
        {
            GameServerAddress.Current = null;
            GameWorld.LogIn(new SimplePlayerModel { UserId = user, AssetModule = new AssetModule() });
            Player.InitStory("S001");
            Player.GetStoryBrief("S001")!.CompletedChapterList = [1];
            Assert.Contains("UIPopCalendarReward", EnterLobby());
            Assert.DoesNotContain("UIPopCalendarReward", EnterLobby());
        }
    }

    [Fact]
    public void NobodyMissesADayBeforeTheFirst()
    {
        var yesterday = TimeUtil.UtcNow.AddDays(-1);
        Player.Init(new PlayerModel { AssetModule = new AssetModule(), LifecycleModule = new LifecycleModule { FirstLoginTime = TimeUtil.GetMillisecondsFromEpoch(yesterday) } });
        Player.UpdateCurrentDay();
        var calendar = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
        calendar.InitView();
        calendar.Open();
        screen.Run(0.5f);
        Assert.Equal(yesterday.Month == TimeUtil.UtcNow.Month ? 1 : 0, calendar.Object.GetAllInChildren<Label>().Count(static label => label.Text == "Missed"));
    }

    [Fact]
    public void AnOldDiamondCardPaysOnceADay()
    {
        LoginTimeManager.Instance.Touch();
        Player.Init(new PlayerModel
        {
            AssetModule = new AssetModule(), PaymentModule = new PaymentModule { DiamondCardExpireTime = TimeUtil.Timestamp + 10 * 86_400 },
        });
        Player.UpdateCurrentDay();
        for (var look = 0; look < 2; look++)
        {
            LoginTimeManager.Instance.CheckDiamondCardReward(isShowPop: true);
            screen.Run(0.5f);
            Assert.Equal(30, Player.Diamond);
        }
        Assert.NotNull(Scenes.FindFirst<UIPopCommonReward>());
        // On the way into a story a mail tells of the card's diamonds.
        screen.World.Device.Elapsed += 86_400_000;
        TamberEventManager.Raise(new DirectEnterStoryViewEvent());
        screen.Run(0.5f);
        Assert.Equal((60, 1), (Player.Diamond, UserDataManager.Instance.FakeMail!.Count));
    }

    /// <summary>Right after midnight, or with an account that rested since yesterday.</summary>
    [Fact]
    public void ANewDaysGiftWaitsForWhoeverComesInAtOnce()
    {
        LoginTimeManager.Instance.Touch();
        Player.InitStory("S001");
        Player.GetStoryBrief("S001")!.CompletedChapterList = [1];
        for (var day = 0; day < 2; day++, screen.World.Device.Elapsed += 86_400_000)
        {
            Assert.Contains("UIPopCalendarReward", EnterLobby());
            Player.ClaimDayReward(Player.GetCurrentDay());
        }
    }

    /// <summary>Closes whatever comes, and tells what it was.</summary>
    private List<string> EnterLobby()
    {
        var seen = new List<string>();
        TamberEventManager.Raise(new ReturnMainViewEvent());
        for (var i = 0; i < 20; i++)
        {
            screen.Run(0.4f);
            var shown = WindowManager.Instance!.GetParent()!.Children.Where(child => child.ActiveSelf).ToList();
            Assert.True(shown.Count <= 1, string.Join(" lies over ", shown.Select(child => child.Name)));
            if (shown.Count == 0)
                break;
            seen.Add(shown[0].Name);
            if (seen.Count == 1)
                screen.Save("first_popup");
            shown[0].Get<UIBaseAnimationView>()!.Close();
            screen.Run(0.7f);
        }
        return seen;
    }

    private static void SignInRuns()
    {
        var now = TimeUtil.Now;
        var rows = DataEntityManager.Instance.ActivitySignInSevenDays;
        rows.Clear();
        rows.Add(new()
        {
            ActivityID = "s", Enabled = true, StartTime = now.AddHours(-1).ToString("yyyyMMddHHmmss"), EndTime = now.AddDays(9).ToString("yyyyMMddHHmmss"),
            ItemDay1 = [3], CountDay1 = [20], ItemDay7 = [2, 1], CountDay7 = [30, 5],
        });
    }
}
