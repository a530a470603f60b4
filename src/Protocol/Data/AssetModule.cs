namespace Server.Models.Data;

/// <summary>The player's currencies. The server's balances hold; the game only shows them.</summary>
[WireRecord]
public sealed class AssetModule
{
    public int Diamond;
    public int Ticket;
    public int Coin;
    public long TotalCostDiamonds;
    public long TotalCostCoins;
    public long TotalGainDiamonds;
    public long TotalGainCoins;

    /// <summary>Unix seconds up to which recovered tickets are in the balance.</summary>
    public long LatestTicketRecoveryTime;

    public long TotalCostTickets;
    public long TotalGainTickets;

    /// <summary>The server's count; the game's own split is in the payment module.</summary>
    public int FreeDiamond;

    /// <summary>The server's count; the game's own split is in the payment module.</summary>
    public int PayDiamond;

    public List<long> ChoicePassEndTimes = [];
}
