using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>No call of the game sends this.</summary>
[WireRecord]
public sealed class RqUpdateItemsModel : RequestModelBase
{
    public int DiamondAmount;
    public int TicketAmount;
    public int CoinAmount;
    public bool IsDelta;
    public int TicketRecoveryMax;
    public SimplePlayerModel? Player;
}
