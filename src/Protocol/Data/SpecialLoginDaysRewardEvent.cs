namespace Server.Models.Data;

[WireRecord]
public sealed class SpecialLoginDaysRewardEvent : IRoundRecord
{
    public string? EventId;
    public int ClaimedDays;

    /// <summary>The player's login days when the first day was claimed.</summary>
    public int StartLoginDay;

    string? IRoundRecord.Round => EventId;
}
