using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A gift for each day of the month, and four more for those who come often.</summary>
public sealed class UIPopCalendarReward : UIOrvaneAnimView
{
    /// <summary>Days for the four further gifts.</summary>
    private static readonly int[] Thresholds = [7, 14, 21, 28];

    [Field] private UITextLocalization MonthDates = null!;
    [Field] private UITextLocalization TodayText = null!;
    [Field] private UICalendarScrollContent Grid = null!;
    [Field] private List<UISevenDayRewardItem> _SenvenDayRewardItemList = [];

    /// <summary>Seconds until the first of them comes in, and between two.</summary>
    [Field] private float _BottomRewardStartTime = 0.2f, _BottomRewardShowTemp = 0.08f;

    [Field] private Image ProgressBar = null!;
    [Field] private UITextLocalization ProgressText = null!;

    /// <summary>Takes today's gift, as a tap on the day does.</summary>
    [Field] private Button CollectButton = null!;

    private List<int> counts = [], ids = [];
    private List<string> sprites = [];

    public int Today => Player.GetCurrentDay();

    public int Month => Player.GetCurrentMonth();

    public int Year => Player.GetCurrentYear();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private int DaysInMonth => DateTime.DaysInMonth(Year, Month);

    public void InitView()
    {
        // Before the first look at the day there is none.
        if (Player.GetCurrentYear() == 0)
            Player.UpdateCurrentDay();
        Grid.InitView(DataEntityManager.Instance.CalendarRewardDays, Player.GetClaimedDays());
        RefreshProgress();
        InitSevenDayView();
        SetTextToday();
        SetTextMonthDates();
    }

    public override void OnEscape()
    {
        if (Get<UICalendarQuestionMark>()?.TryClose() != true)
            base.OnEscape();
    }

    public void OnCollectButton() => TryClaim();

    /// <summary>Takes today's gift. False when that was done already.</summary>
    public bool TryClaim() => Grid.TryClaim();

    /// <summary>Takes the gift of a missed day, if it is the one that can be had.</summary>
    public void TryRecover(int day)
    {
        if (day == Grid.GetNearRecoverDay())
            Grid.TryRecover();
    }

    public void RefreshProgress()
    {
        var claimed = Player.GetClaimedDays().Count;
        ProgressBar.FillAmount = claimed / (float)DaysInMonth;
        ProgressText.text = $"{claimed}/{DaysInMonth}";
        CollectButton.Get<GoldButton>()!.IsGold = CollectButton.Interactable = !Player.GetClaimedDays().Contains(Today);
    }

    public void InitSevenDayView()
    {
        var settings = DataEntityManager.Instance;
        counts = settings.GetKVIntArray("CalendarRewards") ?? [];
        ids = settings.GetKVIntArray("CalendarRewardIDs") ?? [];
        sprites = settings.GetKVStringArray("CalendarRewardSprite") ?? [];
        for (var i = 0; i < _SenvenDayRewardItemList.Count; i++)
        {
            var item = _SenvenDayRewardItemList[i];
            item.Object.SetActive(false);
            if (i >= counts.Count || i >= ids.Count || i >= sprites.Count)
                continue;
            item.InitView(i, ids[i], counts[i], sprites[i], IsWeekClaimed(i), IsWeekOpen(i), ClaimSevenDayReward);
            Tweens.Call(_BottomRewardStartTime + _BottomRewardShowTemp * i, item.ComeIn).OwnedBy(item);
        }
    }

    public void RefreshSenvenDayReward()
    {
        for (var i = 0; i < Math.Min(_SenvenDayRewardItemList.Count, counts.Count); i++)
            _SenvenDayRewardItemList[i].RefreshView(IsWeekClaimed(i), IsWeekOpen(i));
    }

    public void SetTextToday() => TodayText.SetParam("DAY", $"{Today}", refresh: true);

    public void SetTextMonthDates()
    {
        // One text has all twelve.
        MonthDates.SetParam("MONTH", DataEntityManager.Instance.TranslateText("CALENDAR_MONTHS").Split(' ').ElementAtOrDefault(Month - 1));
        MonthDates.SetParam("DAYS", $"{DaysInMonth}", refresh: true);
    }

    /// <param name="indexWeek">From 0.</param>
    public void ClaimSevenDayReward(int indexWeek)
    {
        List<ItemGroup> items = [new(ids[indexWeek], counts[indexWeek])];
        var month = Player.CheckNew();
        Player.AddItems(items, false, $"CalendarSevenDayClaim_{month}_{indexWeek}", (_, _, _) =>
        {
            if (Player.CheckNew() == month)
                Player.ClaimWeekReward(indexWeek);
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.GetCalenardReward);
            UIPopCommonReward.PopReward(items, null, null);
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_dailylogin), items[0].ItemId, items[0].ItemCount, indexWeek + 1);
            if (this.Alive())
                RefreshSenvenDayReward();
        }, () =>
        {
            if (this.Alive())
                RefreshSenvenDayReward();
        }, ItemSource.res_dailylogin, -1);
    }

    protected override void OnEnable()
    {
        this.Listen<CalendarRewardCollectEvent>(OnCollect);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
        this.Listen<NewDayEvent>(OnNewDay);
    }

    private static bool IsWeekClaimed(int week) => Player.GetClaimedWeeks().Contains(week);

    private static bool IsWeekOpen(int week) => Player.GetClaimedDays().Count >= Thresholds[Math.Min(week, Thresholds.Length - 1)];

    private void OnSubscription(PurchaseSubscriptionEvent _) => InitView();

    private void OnNewDay(NewDayEvent _) => InitView();

    private void OnCollect(CalendarRewardCollectEvent _)
    {
        RefreshProgress();
        RefreshSenvenDayReward();
    }
}
