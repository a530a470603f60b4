using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class Rp1st7DaysRewardsModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
