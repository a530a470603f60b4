using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>Gifts for coming back, with the project's own tables and views.</summary>
public sealed class GiftTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void OneTapTakesAllDaysThatWereReached()
    {
        Player.TotalLoginDays = 3;
        Open<UIPopNewHandDayReward>();
        screen.Run(0.8f);
        screen.Save("first_days");
        screen.Tap<UIPopNewHandDayReward>("Claim");
        screen.Run(0.3f);
        Assert.Equal(3, Player.FirstSevenDaysRewardClaimedDay);
        screen.Run(2);
        for (var day = 1; day <= 3; day++)
        {
            screen.Tap<UIPopCommonReward>("Collect");
            screen.Run(1);
        }
        Assert.Null(Scenes.FindFirst<SevenDayPopup>());
        Assert.Null(Scenes.FindFirst<UIPopCommonReward>());
        Open<UIPopNewHandDayReward>();
        screen.Run(0.8f);
        screen.Save("first_days_taken");
        Assert.False(Scenes.FindFirst<UIPopNewHandDayReward>()!.Object.FindDeep("Claim")!.ActiveSelf);
    }

    /// <param name="days">Since the first gift was taken.</param>
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(1, 1, 1)]
    [InlineData(2, 2, 1)]
    [InlineData(3, 1, 3)]
    [InlineData(9, 5, 2)]
    [InlineData(1, 4, 0)] // four at once, after a return: the next one is days away
    public void PlayersAreCalledForTheGiftsThatWait(int days, int taken, int waiting)
    {
        var round = DataEntityManager.Instance.ActivitySignInSevenDays[0];
        (round.StartTime, round.EndTime) = ("20260101000000", "20990101000000");
        ActivitiesManager.Instance.RefreshSignInSevenDaysConfig();
        Assert.True(ActivitiesManager.Instance.GetSignInSevenDaysLeftTime() > 0);
        Player.TotalLoginDays = 20;
        (Player.SpecialLoginDaysRewardEvent.StartLoginDay, Player.SpecialLoginDaysRewardEvent.ClaimedDays) = (20 - days, taken);
        (Player.ReturnRewardStartedDay, Player.ReturnRewardClaimedDayCount) = (20 - days, taken);
        Assert.Equal((waiting, waiting > 0), (RedpointManager.Instance.UnclaimedSignInSevenDays(), ActivitiesManager.Instance.CheckReturnRewardCanClaim()));
    }

    [Fact]
    public void AnAdvertPaysOnceAndOnlyWhenItWasSeen()
    {
        var before = Player.Diamond;
        foreach (var isSeen in (bool[])[false, true])
        {
            MonetizationUtility.MSystem = new TestAdverts(isSeen);
            var view = WindowManager.Instance!.LoadPanel<UIPopWatchADReward>(nameof(UIPopWatchADReward))!;
            view.InitLobbyView(ERewardedAdPosition.Lobby);
            view.Open();
            screen.Run(0.4f);
            screen.Save("advert");
            screen.Tap<UIPopWatchADReward>("Claim");
            view.OnClaimButton();
            screen.Run(0.5f);
            Assert.Equal(before + (isSeen ? AdvertisementManager.GetLobbyAdReward() : 0), Player.Diamond);
        }
        Assert.Equal(1, Player.DailyWatchAdCount);
        Assert.False(AdvertisementManager.IsShowLobbyAd());
    }

    /// <summary>Whoever signs in anew may be in the lobby before the game next looks at the day.</summary>
    [Fact]
    public void ThereIsACalendarBeforeTheDayIsNoted()
    {
        Assert.Equal((0, TimeUtil.UtcNow.Date), (Player.GetCurrentYear(), Player.GetCurrentDate()));
        Assert.Empty(Player.GetClaimedDays());
    }

    [Fact]
    public void NextYearsCalendarBeginsEmpty()
    {
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(1);
        Assert.Equal([1], Player.GetClaimedDays());
        screen.World.Device.Elapsed += 366 * 86_400_000L;
        Player.UpdateCurrentDay();
        Assert.Empty(Player.GetClaimedDays());
    }

    [Fact]
    public void ADayIsTakenOnceAndOneMissedDayIsMadeUpFor()
    {
        Player.UpdateCurrentDay();
        screen.World.Device.Elapsed += 11 * 86_400_000L;
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(10);
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        var calendar = OpenCalendar();
        screen.Save("calendar");
        screen.Tap<UIPopCalendarReward>("Help");
        screen.Run(0.2f);
        screen.Save("calendar_help");
        // Anywhere.
        screen.Tap(calendar.Object.FindDeep("Words")!);
        Assert.False(calendar.Object.FindDeep("Rules")!.ActiveSelf);
        Day(calendar, 12);
        Assert.Equal([10, 12], Player.GetClaimedDays());
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1);
        screen.Save("calendar_recover");
        Day(calendar, 11);
        screen.Tap<UIPopWatchADReward>("Recover");
        screen.Run(1.5f);
        Assert.Equal([10, 11, 12], Player.GetClaimedDays());
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1);
        Assert.True(Player.IsCalendarRecoverdToday());
        calendar.Close();
        screen.Run(0.5f);
        // Nothing is left for today.
        Assert.DoesNotContain(OpenCalendar().Object.GetAllInChildren<CalendarDayItem>(), day => day.Get<Button>()!.Interactable);

        void Day(UIPopCalendarReward view, int number)
        {
            screen.Tap(view.Object.GetAllInChildren<CalendarDayItem>()[number - 1].Object);
            screen.Run(1.5f);
        }
    }

    [Fact]
    public void WhoHasSeenTheAdvertForAMissedDayNeedsNoSecondOne()
    {
        Player.UpdateCurrentDay();
        screen.World.Device.Elapsed += 11 * 86_400_000L;
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(12);
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        var missed = OpenCalendar().Object.GetAllInChildren<CalendarDayItem>()[10].Object;
        GameServerAddress.Current = "http://127.0.0.1:1";
        screen.Tap(missed);
        screen.Run(0.5f);
        screen.Tap<UIPopWatchADReward>("Recover");
        screen.World.WaitUntil(static () => Scenes.FindFirst<WarningDialog>() is not null);
        screen.Run(0.5f);
        screen.Tap<WarningDialog>("SingleOk");
        screen.Run(0.5f);
        GameServerAddress.Current = null;
        screen.Tap(missed);
        screen.Run(0.5f);
        Assert.Equal([11, 12], Player.GetClaimedDays());
    }

    [Fact]
    public void TimeInTheGameUnlocksOneGiftAfterAnother()
    {
        Player.UpdateCurrentDay();
        var coins = Player.GetItemCount(Item.Coin);
        Open<UIPopOnlineTimeReward>();
        screen.Run(0.5f);
        screen.Save("online_time");
        for (var gift = 1; gift <= 3; gift++)
        {
            screen.Tap<UIPopOnlineTimeReward>($"Gift{gift}");
            screen.Run(1.2f);
            var taken = Player.GetItemCount(Item.Coin);
            Assert.Equal(coins + gift * DataEntityManager.Instance.GetKVInt("OnlineReward"), taken);
            if (gift == 3)
                break;
            screen.Save("online_time_waits");
            screen.Tap<UIPopOnlineTimeReward>($"Gift{gift + 1}");
            screen.Run(0.3f);
            Assert.Equal(taken, Player.GetItemCount(Item.Coin));
            screen.World.Device.Elapsed += (long)OnlineTimeManager.Instance.OnlineTimeInterval.TotalMilliseconds;
            screen.Run(0.3f);
        }
        Assert.True(OnlineTimeManager.Instance.IsAllRewardClaimed());
    }

    [Fact]
    public void ASubscribersGiftDoesNotWindTheClockAnew()
    {
        var times = OnlineTimeManager.Instance;
        times.FinishNormalReward(0);
        var wait = times.NextRewardMillSeconds();
        screen.World.Device.Elapsed += 60_000;
        times.FinishVIPReward(0);
        Assert.Equal((1, wait - 60_000), (Player.TargetEnableCount, times.NextRewardMillSeconds()));
    }

    [Fact]
    public void ATapInAMonthsLastSecondCountsForThatMonth()
    {
        screen.World.Device.Elapsed += (long)(new DateTime(2031, 5, 31, 23, 59, 59, DateTimeKind.Utc) - TimeUtil.UtcNow).TotalMilliseconds;
        Player.UpdateCurrentDay();
        var coins = Player.GetItemCount(Item.Coin);
        var calendar = OpenCalendar();
        var time = WindowManager.Instance!.LoadPanel<UIPopOnlineTimeReward>(nameof(UIPopOnlineTimeReward))!;
        time.PopOpen();
        screen.Run(0.5f);
        calendar.Object.GetAllInChildren<CalendarDayItem>(includeInactive: true).Last(day => day.Get<Button>()!.Interactable).TryClaim();
        time.OnNormalButton(0);
        // The day turns over before the answers come.
        screen.World.Device.Elapsed += 1000;
        Player.UpdateCurrentDay();
        Player.UpdateStatusHistory();
        TamberEventManager.Raise(new NewDayEvent());
        screen.Run(2);
        Assert.True(Player.GetItemCount(Item.Coin) > coins);
        Assert.Empty(Player.GetClaimedDays());
        Assert.Equal((0, 0), (Player.OnlineTimeRewardRecord, Player.TargetEnableCount));
        // The calendar has turned its page.
        Assert.Equal(30, calendar.Object.GetAllInChildren<CalendarDayItem>(includeInactive: true).Count(static day => day.Object.ActiveSelf));
    }

    [Fact]
    public void ACardWhoseGiftsWereAllTakenComesBackWithTheNewDay()
    {
        using var lobby = new LobbyRun();
        lobby.Tap(Scenes.FindAll<UINavigationItem>()[2].Object);
        Scenes.FindFirst<UIPageEventsView>()!.ToggleSort(1);
        for (var gift = 0; gift < OnlineTimeManager.ONLINE_REWARD_COUNT; gift++)
            OnlineTimeManager.Instance.FinishNormalReward(gift);
        TamberEventManager.Raise(new PopOnlineTimeRewardCollectEvent());
        Assert.Null(Scenes.FindFirst<UIEventDailyCheckIn>());
        lobby.Game.World.Device.Elapsed += 86_400_000;
        lobby.Run(6);
        Assert.NotNull(Scenes.FindFirst<UIEventDailyCheckIn>());
    }

    [Fact]
    public void TheNextOfSevenGiftsComesAlsoIntoAnOpenWindow()
    {
        LoginTimeManager.Instance.Touch();
        screen.Run(1);
        Player.FirstSevenDaysRewardClaimedDay = Player.TotalLoginDays;
        Open<UIPopNewHandDayReward>();
        screen.Run(0.8f);
        var claim = Scenes.FindFirst<UIPopNewHandDayReward>()!.Object.FindDeep("Claim")!;
        Assert.False(claim.ActiveSelf);
        screen.World.Device.Elapsed += 86_400_000;
        screen.Run(6);
        Assert.True(claim.ActiveSelf);
    }

    [Fact]
    public void BadgesComeWithTheNewDay()
    {
        LoginTimeManager.Instance.Touch();
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(Player.GetCurrentDay());
        ABadgeComesWithTime(RedpointType.CalenardRewards_Redpoint, 86_400_000);
    }

    /// <summary>The card of these gifts is on a page that nobody looks at.</summary>
    [Fact]
    public void ABadgeCallsForTheGiftOfTheNextHour()
    {
        LoginTimeManager.Instance.Touch();
        Player.UpdateCurrentDay();
        OnlineTimeManager.Instance.FinishNormalReward(0);
        ABadgeComesWithTime(RedpointType.DailyCheckIn_Redpoint, 3_601_000);
    }

    private void ABadgeComesWithTime(RedpointType type, long milliseconds)
    {
        var badge = new SceneObject("badge");
        RedpointManager.Instance.RegisterRedpoint(type, new RedpointCell(badge, null));
        Assert.False(badge.ActiveSelf);
        screen.World.Device.Elapsed += milliseconds;
        screen.Run(6);
        Assert.True(badge.ActiveSelf);
    }

    private UIPopCalendarReward OpenCalendar()
    {
        var view = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
        view.InitView();
        view.Open();
        screen.Run(0.5f);
        return view;
    }

    private static void Open<T>() where T : UIBaseAnimationView => WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!.Open();
}
