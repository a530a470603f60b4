namespace Server.Models.Request;

[WireRecord]
public sealed class RqInvitationDetailModel : RequestModelBase;
