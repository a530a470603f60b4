using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUpdateCoinModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
