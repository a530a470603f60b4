using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCoinExchangeModel : ResponseModelBase, IBalancesReply
{
    public AssetModule? AssetModule;
    public int DeltaDiamond;
    public int DeltaCoin;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
