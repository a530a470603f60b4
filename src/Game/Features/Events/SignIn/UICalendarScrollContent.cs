using System.Numerics;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The days of the month in rows of four, the end of a week as wide as two.</summary>
public sealed class UICalendarScrollContent : Component
{
    private const int RowWidth = 4, DaysPerWeek = 7;
    private const float RowHeight = 270;

    [Field] private List<SceneObject> _Rows = [];
    [Field] private UICalendarShortDayItem ShortItem = null!;
    [Field] private UICalendarLongDayItem LongItem = null!;

    /// <summary>The last day of each full row.</summary>
    private readonly List<int> _ToNextRow = [];

    private readonly List<CalendarDayItem> cells = [];
    private ICalendarDayItem? todayItem, recoverItem;

    /// <summary>The missed day is earned, also when its gift didn't come yet.</summary>
    private bool hasSeenAdvert;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static int Today => Player.GetCurrentDay();

    public void InitView(List<EntityEventCalendarReward.Data> rewardList, List<int> claimedDays)
    {
        ShortItem.Object.SetActive(false);
        LongItem.Object.SetActive(false);
        Clear();
        var days = Math.Min(DateTime.DaysInMonth(Player.GetCurrentYear(), Player.GetCurrentMonth()), rewardList.Count);
        var recoverDay = Player.IsCalendarRecoverdToday() ? 0 : GetNearRecoverDay();
        var isTodayClaimed = claimedDays.Contains(Today);
        int row = 0, width = 0;
        for (var i = 0; i < days; i++)
        {
            var reward = rewardList[i];
            if (width >= RowWidth)
            {
                _ToNextRow.Add(reward.Day - 1);
                (row, width) = (row + 1, 0);
            }
            var isLong = reward.Day % DaysPerWeek == 0;
            CalendarDayItem cell = isLong ? LongItem.Instantiate(_Rows[row]) : ShortItem.Instantiate(_Rows[row]);
            cell.Object.SetActive(true);
            cells.Add(cell);
            width += isLong ? 2 : 1;
            if (reward.Day == Today)
            {
                todayItem = cell;
                if (!isTodayClaimed)
                    cell.Register(() => TryClaim());
            }
            if (reward.Day == recoverDay)
            {
                recoverItem = cell;
                cell.Register(TryRecover);
            }
            cell.InitView(reward.Day == Today, reward.Day > Today, claimedDays.Contains(reward.Day), reward.Day == recoverDay && isTodayClaimed, reward);
        }
        for (var i = 0; i < _Rows.Count; i++)
            _Rows[i].SetActive(i <= row);
        Layout.RebuildNow(Object);
        SetContentPos();
    }

    public bool TryClaim() => todayItem?.TryClaim() ?? false;

    /// <summary>Subscribers take the gift of a missed day at once, everybody else after an advert.</summary>
    public void TryRecover()
    {
        if (Player.HasSubscriptionRights || hasSeenAdvert)
            recoverItem?.TryRecover();
        else if (WindowManager.Instance?.LoadPanel<UIPopWatchADReward>(nameof(UIPopWatchADReward)) is { } advert)
        {
            advert.InitRecoverView(() =>
            {
                hasSeenAdvert = true;
                recoverItem?.TryRecover();
            });
            advert.Open();
        }
    }

    public void RefreshRecoverView()
    {
        if (!Player.IsCalendarRecoverdToday())
            recoverItem?.InitRecover();
    }

    /// <summary>The latest day before today that was missed; 0 when none was.</summary>
    public int GetNearRecoverDay()
    {
        var claimed = Player.GetClaimedDays();
        var day = Today - 1;
        while (day > 0 && claimed.Contains(day))
            day--;
        return Math.Max(0, day);
    }

    /// <summary>Today's row shows with one above it.</summary>
    public void SetContentPos()
    {
        var full = _ToNextRow.FindIndex(static day => day >= Today);
        var above = Math.Max((full < 0 ? _ToNextRow.Count : full) - 1, 0);
        Object.Box.AnchoredPosition += new Vector2(0, above * RowHeight - Object.Box.OffsetMax.Y);
    }

    protected override void OnEnable() => this.Listen<RefreshRecoverViewEvent>(OnRefreshRecoverView);

    /// <summary>A new day begins, or somebody has subscribed, while the calendar is open.</summary>
    private void Clear()
    {
        foreach (var cell in cells)
        {
            cell.Object.SetActive(false);
            cell.Object.Destroy();
        }
        cells.Clear();
        _ToNextRow.Clear();
        (todayItem, recoverItem, hasSeenAdvert) = (null, null, false);
    }

    private void OnRefreshRecoverView(RefreshRecoverViewEvent _) => RefreshRecoverView();
}
