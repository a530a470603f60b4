using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpAddItemsModel : ResponseModelBase
{
    public AssetModule? AssetModule;
    public string? Extra;
}
