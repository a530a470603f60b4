namespace Server.Models.Data;

/// <summary>A new player's first seven days.</summary>
[WireRecord]
public sealed class FirstSevenDaysRewardEvent
{
    public int ClaimedDays;
}
