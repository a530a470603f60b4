namespace Server.Models.Request;

[WireRecord]
public sealed class RqReturn7DaysRewardsModel : RequestModelBase
{
    public int StartDay;
    public int EndDay;

    /// <summary>By day, from 1.</summary>
    public Dictionary<int, RewardsTuple>? Rewards;

    /// <summary>Unix seconds at which the player counted as returned.</summary>
    public long TriggerTime;
}
