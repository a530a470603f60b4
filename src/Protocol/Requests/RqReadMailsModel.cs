namespace Server.Models.Request;

[WireRecord]
public sealed class RqReadMailsModel : RequestModelBase
{
    public List<string>? MailIds;
}
