/*
 * Claims first-week rewards for a span of days, sending the amounts along.
 */
namespace Server.Models.Request;

[WireRecord]
public sealed class Rq1st7DaysRewardsModel : RequestModelBase
{
    public int StartDay;
    public int EndDay;

    /// <summary>By day, from 1.</summary>
    public Dictionary<int, RewardsTuple>? Rewards;
}
