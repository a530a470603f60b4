using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpSpecial7DaysRewardsModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
