namespace Server.Models.Data;

/// <summary>Seven days of rewards for a player who was away for long.</summary>
[WireRecord]
public sealed class ReturnRewardEvent
{
    public int ClaimedDays;

    /// <summary>The player's login days when the first day was claimed.</summary>
    public int StartLoginDay;

    /// <summary>When the player came back, in Unix seconds; 0 = never.</summary>
    public long TriggerTime;
}
