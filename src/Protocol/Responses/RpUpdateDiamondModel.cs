using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUpdateDiamondModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
