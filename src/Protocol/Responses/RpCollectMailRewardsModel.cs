using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCollectMailRewardsModel : ResponseModelBase, IBalancesReply
{
    public List<string>? MailIds;
    public AssetModule? AssetModule;
    public int DeltaDiamond;
    public int DeltaTicket;
    public int DeltaCoin;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
