using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Turns coins into diamonds.</summary>
[WireRecord]
public sealed class RqCoinExchangeModel : RequestModelBase
{
    /// <summary>The player's whole balance, not the coins to exchange.</summary>
    public int Coin;

    public int DiamondToGet;

    /// <summary>Coins per diamond.</summary>
    public int ExchangeRate;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;
}
