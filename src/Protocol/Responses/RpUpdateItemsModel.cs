using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUpdateItemsModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
