using Quorvel.CoreUtil;
using Quorvel.UI;

namespace Quorvel.UserData;

// The player's day, which moves on with the UTC date, and the month's calendar of gifts.
public sealed partial class PlayerDataManager
{
    private GiftCalendar? calendar;

    /// <summary>The key of the month on show; 0 before the first look.</summary>
    public int CalendarRewardCurMMYY { get => calendar?.Shown ?? 0; set => Calendar.Shown = value; }

    /// <summary>By month, as the document has them.</summary>
    public Dictionary<int, CalendarEventData> _calendarEventDatas => Events.CalendarEvents;

    private GiftCalendar Calendar => calendar ?? throw NoPlayer();

    public int GetCurrentYear() => (int)GetStatus(UserStatus.CurrentYear);

    public int GetCurrentMonth() => (int)GetStatus(UserStatus.CurrentMonth);

    public int GetCurrentDay() => (int)GetStatus(UserStatus.CurrentDay);

    /// <summary>Today for a player who has just signed in: the lobby may ask before the day is noted.</summary>
    public DateTime GetCurrentDate() => GetCurrentYear() == 0
        ? TimeUtil.UtcNow.Date
        : new(GetCurrentYear(), GetCurrentMonth(), GetCurrentDay(), 0, 0, 0, DateTimeKind.Utc);

    /// <summary>Names a gift that comes once a day.</summary>
    public string NameOfToday(string gift) => $"{gift}_{GetCurrentYear()}/{GetCurrentMonth()}/{GetCurrentDay()}";

    public bool IsANewDay() => GetCurrentYear() == 0 || GetCurrentMonth() == 0 || GetCurrentDay() == 0 || TimeUtil.UtcNow.Date > GetCurrentDate();

    public void UpdateCurrentDay() => SetCurrentDay(TimeUtil.UtcNow);

    /// <summary>At a login. The clock was days ahead and has been put right: nobody waits for its date without gifts.</summary>
    public void ForgetDayAhead()
    {
        if (GetCurrentDate() > TimeUtil.UtcNow.Date.AddDays(1))
            SetStatus(UserStatus.CurrentYear, 0);
    }

    /// <summary>For a new day.</summary>
    public void UpdateStatusHistory()
    {
        ReSetCalendarRecoverd();
        Document.PaymentModule.DailyPayAmount = 0;
        Events.OnlineRewardData = new OnlineRewardData();
        Document.LifecycleModule.IsLoginToday = false;
        Document.SimpleStoryModule.IsInStoryToday = false;
        UpdateDirtyFlag();
    }

    public void CheatSetDay(TimeSpan change) => SetCurrentDay(GetCurrentDate() + change);

    /// <summary>Makes sure that the month on show is the present one, with a record.</summary>
    public int CheckNew()
    {
        Calendar.Show(GetCurrentDate());
        return Calendar.Shown;
    }

    /// <param name="day">Of the month, from 1.</param>
    public void ClaimDayReward(int day) => PresentMonth().ClaimDay(day);

    /// <param name="week">Counted from 0.</param>
    public void ClaimWeekReward(int week) => PresentMonth().ClaimWeek(week);

    /// <summary>Days of this month, from 1, in order.</summary>
    public List<int> GetClaimedDays() => PresentMonth().ClaimedDays;

    public List<int> GetClaimedWeeks() => PresentMonth().ClaimedWeeks;

    /// <summary>One missed day can be made up for each day.</summary>
    public bool IsCalendarRecoverdToday() => GetStatus(UserStatus.IsCalendarRecovered) > 0;

    public void SetCalendarRecoverd() => SetStatus(UserStatus.IsCalendarRecovered, 1);

    public void ReSetCalendarRecoverd() => SetStatus(UserStatus.IsCalendarRecovered, 0);

    /// <summary>For engineers: takes the gifts of all days after the given one.</summary>
    public void ClaimDaysReward(DateTime startDays)
    {
        var rewards = new List<ItemGroup>();
        while (GetCurrentDate() > startDays)
        {
            startDays = startDays.AddDays(1);
            Calendar.Show(startDays);
            Calendar.ClaimDay(startDays.Day);
            if (DataEntityManager.Instance.CalendarRewardDays.ElementAtOrDefault(startDays.Day - 1) is { } row)
                rewards.AddRange(row.ItemIDs.Zip(row.ItemCounts, static (id, count) => new ItemGroup(id, count)));
        }
        if (rewards.Count > 0)
            AddItems(rewards, true, "", null, null, ItemSource.res_cheat, -1);
        UpdateItemCount();
    }

    public static void UpdateItemCount()
    {
        foreach (var item in (Item[])[Item.Coin, Item.Diamond, Item.Ticket])
            TamberEventManager.Raise(new UpdateStatusCount(item));
    }

    private GiftCalendar PresentMonth()
    {
        CheckNew();
        return Calendar;
    }

    private void SetCurrentDay(DateTime date)
    {
        SetStatus(UserStatus.CurrentDay, date.Day);
        SetStatus(UserStatus.CurrentMonth, date.Month);
        SetStatus(UserStatus.CurrentYear, date.Year);
    }
}
