using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpInviteeTaskBonusModel : ResponseModelBase
{
    public InvitationModule? InvitationModule;
    public AssetModule? AssetModule;
}
