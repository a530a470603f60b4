using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Adds rewards and bought goods to the balances.</summary>
[WireRecord]
public sealed class RqAddItemsModel : RequestModelBase
{
    public int DiamondAmount;
    public int TicketAmount;
    public int CoinAmount;

    /// <summary>Tickets recover by themselves up to this balance.</summary>
    public int TicketRecoveryMax;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;

    /// <summary>Names the grant, for example by product and order id; empty when the feature has no name for it.</summary>
    public string? Extra;

    public bool IsDiamondCard;

    /// <summary>Unix seconds; -1 when no diamond card is bought.</summary>
    public long LastDiamondCardExpireTime;
}
