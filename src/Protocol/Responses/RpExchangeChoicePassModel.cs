using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpExchangeChoicePassModel : ResponseModelBase
{
    public AssetModule? AssetModule;
    public int DeltaChoicePass;
    public int DeltaCoin;
}
