using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpReadingLicenseReward : ResponseModelBase
{
    public AssetModule? AssetModule;
}
