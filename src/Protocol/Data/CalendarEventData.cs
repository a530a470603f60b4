namespace Server.Models.Data;

/// <summary>One month of the sign-in calendar, a bit for each reward.</summary>
[WireRecord]
public sealed class CalendarEventData
{
    /// <summary>Day 1 is the lowest bit.</summary>
    public int ClaimedDays;

    /// <summary>The rewards for a number of claimed days, the first one in the lowest bit.</summary>
    public int ClaimedWeeks;
}
