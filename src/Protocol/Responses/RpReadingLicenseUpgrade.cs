using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpReadingLicenseUpgrade : ResponseModelBase
{
    public AssetModule? AssetModule;
}
