using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpInviteeAmountBonusModel : ResponseModelBase
{
    public InvitationModule? InvitationModule;
    public AssetModule? AssetModule;
}
