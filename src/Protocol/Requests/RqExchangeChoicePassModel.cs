using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>No call of the game sends this.</summary>
[WireRecord]
public sealed class RqExchangeChoicePassModel : RequestModelBase
{
    public int Coin;
    public int PassToGet;
    public int ExchangePrice;
    public SimplePlayerModel? Player;
}
