using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpExchangeChoicePassModel : ResponseModelBase, IBalancesReply
{
    public AssetModule? AssetModule;
    public int DeltaChoicePass;
    public int DeltaCoin;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
