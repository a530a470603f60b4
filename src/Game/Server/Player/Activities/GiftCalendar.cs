namespace Quorvel.UserData;

/// <summary>The gifts that the player has taken from the calendar, month by month.</summary>
internal sealed class GiftCalendar(EventModule events, Action onChange)
{
    /// <summary>The key of the month on show; 0 before the first look.</summary>
    public int Shown { get; set; }

    /// <summary>Days of the month on show, from 1, in order.</summary>
    public List<int> ClaimedDays => [.. BitsOf(Month.ClaimedDays).Select(static bit => bit + 1)];

    /// <summary>Counted from 0.</summary>
    public List<int> ClaimedWeeks => [.. BitsOf(Month.ClaimedWeeks)];

    private CalendarEventData Month => events.CalendarEvents[Shown];

    public void Show(DateTime date)
    {
        Shown = date.Year * 16 + date.Month;
        events.CalendarEvents.TryAdd(Shown, new CalendarEventData());
    }

    /// <param name="day">Of the month, from 1.</param>
    public void ClaimDay(int day)
    {
        Month.ClaimedDays |= 1 << (day - 1);
        onChange();
    }

    /// <param name="week">Counted from 0.</param>
    public void ClaimWeek(int week)
    {
        Month.ClaimedWeeks |= 1 << week;
        onChange();
    }

    private static IEnumerable<int> BitsOf(int bits) => Enumerable.Range(0, 31).Where(bit => (bits & 1 << bit) != 0);
}
