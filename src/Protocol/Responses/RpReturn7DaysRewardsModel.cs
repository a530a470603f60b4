using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpReturn7DaysRewardsModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
