using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCoinExchangeModel : ResponseModelBase
{
    public AssetModule? AssetModule;
    public int DeltaDiamond;
    public int DeltaCoin;
}
