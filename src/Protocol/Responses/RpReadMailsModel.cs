namespace Server.Models.Response;

[WireRecord]
public sealed class RpReadMailsModel : ResponseModelBase
{
    public List<string>? MailIds;
}
