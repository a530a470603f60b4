using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpInviteeBonusModel : ResponseModelBase, IBalancesReply
{
    public InvitationModule? InvitationModule;
    public AssetModule? AssetModule;

    void IBalancesReply.Update(SimplePlayerModel account) => (AssetModule, InvitationModule) = (account.AssetModule, account.InvitationModule);
}
