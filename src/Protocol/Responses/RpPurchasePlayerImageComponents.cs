using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpPurchasePlayerImageComponents : ResponseModelBase
{
    public AssetModule? AssetModule;
}
