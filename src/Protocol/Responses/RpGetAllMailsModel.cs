using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpGetAllMailsModel : ResponseModelBase
{
    public List<MailModel>? Mails;
}
