using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUpdateDiamondModel : ResponseModelBase, IBalancesReply
{
    public AssetModule? AssetModule;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
