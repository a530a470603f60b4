using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpAddItemsModel : ResponseModelBase, IBalancesReply
{
    public AssetModule? AssetModule;
    public string? Extra;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
