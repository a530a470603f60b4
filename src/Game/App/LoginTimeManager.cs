using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.RedpointSystem;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel;

/// <summary>
/// What waits for a player who comes into the lobby: gifts and offers, in this order. Each popup waits for the one before it, and what finds no
/// room any more comes another time. Also notices when a new day begins.
/// </summary>
public sealed class LoginTimeManager : Singleton<LoginTimeManager>
{
    private const float SecondsBetweenLooks = 5;

    private readonly Action[] MainViewPopList =
    [
        CheckTheme, CheckMail, CheckIsNextDay, CheckReturnReward, CheckSignInSevenDays, CheckNewHandDayReward, CheckCalendarReward, CheckDailyCheckIn, CheckBindEmail,
        CheckIAP, CheckReadingReward, CheckFreeDayPass, CheckActivities,
    ];

    /// <summary>These checks run up to the first that holds up the others.</summary>
    private readonly Func<bool>[] ReturnMainViewFromStoryPopList = [CheckSubscription, CheckRedPoint, CheckDissimilarStoriesRecommend, CheckPackage, CheckRateUs];

    private readonly Action[] DirectEnterStoryList =
    [
        Story_CheckTheme, CheckMail, CheckIsNextDay, CheckIAP, CheckReadingReward, Story_CheckFreeDayPass, Story_CheckActivities,
    ];

    /// <summary>Nothing pops up before a new player has found a story.</summary>
    private readonly Action[] NewUserEnterGamePopList = [NewUserCheckActivities];

    private float _TempTimer = 2 * SecondsBetweenLooks;

    /// <summary>The player's first login ever.</summary>
    public static bool IsFirstLogin { get; set; } = true;

    public static bool IsTodayFirstLogin { get; set; } = true;

    /// <summary>The program is in the background.</summary>
    public bool IsPause { get; private set; }

    /// <summary>Windows that opened by themselves at the end of the chapter from which the player comes.</summary>
    public int WindowsOnTheWay { get; set; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Another window may come by itself: not before a first chapter has ended, and not after enough others.</summary>
    private static bool HasRoom => Player.TotalCompleteChapterCountAllStoryBriefs() >= DataEntityManager.Instance.GetKVInt("QuietChapters")
        && WindowManager.Instance is { } windows && windows.PopupCount + Instance.WindowsOnTheWay < DataEntityManager.Instance.GetKVInt("WindowsAtOnce", int.MaxValue);

    private static bool HasSevenDays => Player.RegisterAppVersion >= Server.Models.Data.Version.V2_1_0;

    public void MainViewPopCheck() => Run(MainViewPopList);

    public void ReturnMainViewFromStoryPopCheck() => Array.Exists(ReturnMainViewFromStoryPopList, static check => check());

    public void DirectEnterStoryCheck() => Run(DirectEnterStoryList);

    public void NewUserEnterGamePopCheck() => Run(NewUserEnterGamePopList);

    /// <summary>The question about adverts may have waited for the lobby.</summary>
    public static void CheckMax() => MonetizationPolicyControl.TryShowGDPRDialog();

    public void FirstInStory()
    {
        Player.IsInStoryToday = true;
        Player.UpdateDirtyFlag();
    }

    public void PauseApplication() => IsPause = true;

    // Checks that are in none of the lists.

    public static bool CheckQuestionnaire() => Questionnaire.QuestionnaireUtil.CheckStoryPrizeState();

    public static bool CheckFirstPopRateUs() => RateUsUtil.CheckFirstPopRateUs();

    public static void CheckUserImage() => UserImageManager.Instance.CheckUnlockState();

    protected override void OnEnable()
    {
        this.Listen<ReturnMainViewEvent>(OnReturnMainViewEvent);
        this.Listen<InStoryEvent>(OnInStoryEvent);
        this.Listen<DirectEnterStoryViewEvent>(OnDirectEnterStoryViewEvent);
    }

    protected override void OnUpdate()
    {
        if ((_TempTimer += Time.Delta) <= SecondsBetweenLooks)
            return;
        LookForNewDay();
        if (Player.IsValid() && OrvaneSceneDirector.Instance.CurSceneType == ESceneType.Lobby)
        {
            // Gifts that come with time call the player whatever page is open; their cards look only while they are in sight.
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.DailyCheckInRefresh);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.WatchAd);
        }
    }

    protected override void OnFocus(bool focused)
    {
        if (focused)
            IsPause = false;
        // The player may go on at another device.
        else if (GameLoading.Instance.Status == ELoadingStatus.End)
            Player.Save();
    }

    protected override void OnPause(bool paused)
    {
        if (!paused)
            return;
        PauseApplication();
        if (Player.IsValid())
            Player.LastLeaveTime = TimeUtil.Now;
    }

    protected override void OnQuit() => PauseApplication();

    private void LookForNewDay()
    {
        _TempTimer = 0;
        if (!Player.IsValid() || !Player.IsANewDay())
            return;
        Player.UpdateCurrentDay();
        Player.UpdateStatusHistory();
        Player.CheckIsNextDay();
        Player.LookForNextSeason();
        TamberEventManager.Raise(new NewDayEvent());
    }

    private static void CheckTheme()
    {
        Story_CheckTheme();
        AurivoxAudioManager.Instance.TryChangeMainBGM();
    }

    private static void Story_CheckTheme()
    {
        ActivitiesManager.Instance.CheckTheme();
        TamberEventManager.Raise(new RefreshUIStyleThemeEvent());
    }

    private static void CheckMail() => MailManager.Instance.RequestMails();

    private static void CheckIsNextDay() => Player.CheckIsNextDay();

    private static void CheckReturnReward()
    {
        if (!Player.CheckHasReturnRewards())
            return;
        ActivitiesManager.Instance.RefreshReturnRewardDict();
        if (ActivitiesManager.Instance.CheckReturnRewardCanClaim() && Player.DailyLoginTimes == 1)
            OpenOnceADay<UIPopReturnReward>();
    }

    private static void CheckSignInSevenDays()
    {
        if (HasSevenDays && ActivitiesManager.Instance.HasNewSignInSevenDaysActivityReward())
            OpenOnceADay<UIPopSignInSevenDays>();
    }

    private static void CheckNewHandDayReward()
    {
        // Nothing else in the lobby leads to this gift: whoever didn't take it gets it offered at the next start.
        if (HasSevenDays && Player.FirstSevenDaysRewardClaimedDay is <= 6 and var claimed && claimed < Player.TotalLoginDays)
            OpenOnceADay<UIPopNewHandDayReward>(Player.DailyLoginTimes);
    }

    /// <summary>By itself once a day, unless the day's gift has been taken on the page of events.</summary>
    private static void CheckCalendarReward()
    {
        var settings = UserDataManager.Instance;
        if (!HasRoom || RedpointManager.Instance.CalenardRewardsCount() == 0
            || (settings.CalendarRewardPopPlayer == Player.UserId && TimeUtil.IsSameDayUtc(settings.CalendarRewardPopTime, TimeUtil.UtcNow)))
            return;
        settings.SetCalendarRewardPopTime();
        if (WindowManager.Instance?.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward)) is not { } view)
            return;
        view.InitView();
        view.Open();
    }

    private static void CheckDailyCheckIn()
    {
        if (DataEntityManager.Instance.GetKVBool("OnlineTimeOpensByItself", true) && !OnlineTimeManager.Instance.IsAllEnabledClaimed())
            OpenOnceADay<UIPopOnlineTimeReward>();
    }

    private static void CheckBindEmail()
    {
        if (UserDataManager.Instance.IsBrazilUser() && Player.CanBindEmail())
            OpenOnceADay<UIPopBindEmail>();
    }

    private static void NewUserCheckActivities()
    {
        ActivitiesManager.Instance.CheckTheme();
        ActivitiesManager.Instance.CheckPuzzleEventState();
        AurivoxAudioManager.Instance.TryChangeMainBGM();
    }

    /// <summary>The store tells by itself when a subscription has changed.</summary>
    private static bool CheckSubscription() => false;

    private static bool CheckRedPoint()
    {
        RedpointManager.Instance.RefreshAllRedpoint();
        return false;
    }

    /// <summary>Whoever was just asked what to read next isn't asked at once how the game is.</summary>
    private static bool CheckRateUs() => HasRoom && Instance.WindowsOnTheWay == 0 && RateUsUtil.CheckRateUs();

    /// <summary>Whoever leaves a new story within its first chapter may want something quite different.</summary>
    private static bool CheckDissimilarStoriesRecommend()
    {
        var last = Player.LastStory;
        if (!HasRoom || last.Length == 0 || Player.GetStoryBrief(last) is not { CurChapterIndex: 1 } || !StoryDirector.Instance.CurChapterIsNew
            || Player.GetRecommendedStories(last, isSimilar: false) is not { } others || others.Count < DataEntityManager.Instance.DissimilarStoriesDisplayCount
            || WindowManager.Instance?.LoadPanel<UIPopDissimilarStories>(nameof(UIPopDissimilarStories)) is not { } view)
            return false;
        view.InitView(last, others, null);
        view.Open();
        return true;
    }

    /// <returns>False: an offer holds up nothing else.</returns>
    private static bool CheckPackage()
    {
        if (HasRoom && PackageManager.Instance.CouldShowPackage())
            Open<UIPopPackage>();
        return false;
    }

    /// <summary>What was paid for in an earlier run and never came.</summary>
    private static void CheckIAP()
    {
        OrvaneIAPUtility.Instance.RetryInitPurchase();
        Instance.StartRoutine(OrvaneIAPUtility.Instance.IAPController.CrCheckIAPDic());
    }

    private static void CheckReadingReward()
    {
        Player.RefreshNewReadingRewardActive();
        if (Player.IsInReadingRewardDuration())
            ActivitiesManager.Instance.TryUpgradeLevel();
    }

    private static void CheckFreeDayPass() => DayPassManager.Instance.TryGetFreeDayPass(isPop: HasRoom);

    private static void Story_CheckFreeDayPass() => DayPassManager.Instance.TryGetFreeDayPass(false);

    private static void CheckActivities() => CheckActivities(isPop: HasRoom);

    private static void Story_CheckActivities() => CheckActivities(isPop: false);

    private static void CheckActivities(bool isPop)
    {
        var activities = ActivitiesManager.Instance;
        activities.CheckPiggyBankState(isPop);
        activities.CheckLimitedPackState();
        activities.CheckLimitedProgressPackState();
        activities.CheckKeyFreeState();
        activities.CheckPuzzleEventState();
    }

    /// <summary>The earlier kind of diamond card pays by itself, once a day.</summary>
    /// <param name="isShowPop">Else a mail tells the player.</param>
    public void CheckDiamondCardReward(bool isShowPop)
    {
        if (!Player.IsValid() || !Player.IsLegacyDiamondCardActive || TimeUtil.IsSameDayUtc(Player.LatestDiamondCardRewardTime, TimeUtil.UtcNow))
            return;
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        List<ItemGroup> reward = [new(Item.Diamond, DataEntityManager.Instance.GetKVInt("DiamondCardDaily"))];
        Player.AddItems(reward, false, Player.NameOfToday("DiamondCardDaily"), (_, _, _) =>
        {
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_diamondcard_daily), (int)Item.Diamond, reward[0].ItemCount);
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            Player.SetLatestDiamondCardRewardTime();
            Player.Save();
            if (isShowPop)
                UIPopCommonReward.PopReward(reward, null, null, "DIAMONDCARD_REWARD_DAILY");
            else
            {
                TamberEventManager.Raise(new UpdateStatusCount(Item.Diamond));
                UserDataManager.Instance.CreatFakeMail("FAKEMAIL_REISSUE_TITLE", "FAKEMAIL_REISSUE_DES");
            }
        }, static () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            LogUtil.Error("[DiamondCard] DiamondCard reward Failed!");
        }, ItemSource.res_diamondcard_daily, -1);
    }

    /// <summary>Not again on the same day, also when the player didn't take the view's gift.</summary>
    /// <param name="start">How many starts the day has had, for a view that comes again at each.</param>
    private static void OpenOnceADay<T>(int start = 1) where T : UIBaseAnimationView
    {
        var (key, today) = ("Shown_" + typeof(T).Name, $"{Player.UserId} {DateOnly.FromDateTime(TimeUtil.UtcNow).DayNumber} {start}");
        if (!HasRoom || Preferences.GetText(key) == today)
            return;
        Preferences.SetText(key, today);
        Open<T>();
    }

    private static void Open<T>() where T : UIBaseAnimationView => WindowManager.Instance?.LoadPanel<T>(typeof(T).Name)?.Open();

    /// <summary>A check that fails costs only itself.</summary>
    private static void Run(Action[] checks)
    {
        if (!Player.IsValid())
            return;
        foreach (var check in checks)
            try { check(); }
            catch (Exception exception) { Fablet.Engine.Log.Exception(exception); }
    }

    private void OnReturnMainViewEvent(ReturnMainViewEvent _)
    {
        // The gifts go by the player's day, and another player may have signed in just now.
        LookForNewDay();
        if (LobbyScene.IsFromStory)
            ReturnMainViewFromStoryPopCheck();
        LobbyScene.IsFromStory = false;
        MainViewPopCheck();
        CheckDiamondCardReward(isShowPop: true);
        WindowsOnTheWay = 0;
        CheckMax();
    }

    private void OnInStoryEvent(InStoryEvent _)
    {
        WindowsOnTheWay = 0;
        FirstInStory();
    }

    private void OnDirectEnterStoryViewEvent(DirectEnterStoryViewEvent _)
    {
        LookForNewDay();
        DirectEnterStoryCheck();
        CheckDiamondCardReward(isShowPop: false);
    }
}
