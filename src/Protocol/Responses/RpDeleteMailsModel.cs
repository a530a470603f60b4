namespace Server.Models.Response;

[WireRecord]
public sealed class RpDeleteMailsModel : ResponseModelBase
{
    public List<string>? MailIds;
}
