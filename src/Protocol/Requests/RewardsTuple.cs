/*
 * Holds three amounts and tells whether they form a grantable reward.
 */
namespace Server.Models.Request;

/// <summary>The currencies of one day or level.</summary>
[WireRecord]
public sealed class RewardsTuple
{
    public int Diamond;
    public int Coin;
    public int Ticket;

    public RewardsTuple()
    {
    }

    public RewardsTuple(int diamond, int coin, int ticket)
    {
        Diamond = diamond;
        Coin = coin;
        Ticket = ticket;
    }

    /// <summary>
    /// With no negatives, the OR is positive once one amount is: (0, 5, 0) passes, (0, 0, 0) fails.
    /// </summary>
    public bool HasValidRewards() => Diamond >= 0 && Coin >= 0 && Ticket >= 0 && (Diamond | Coin | Ticket) > 0;
}
