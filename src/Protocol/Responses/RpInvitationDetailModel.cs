using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpInvitationDetailModel : ResponseModelBase
{
    public InvitationModel? Detail;
}
