/*
 * Asks to delete the mails listed in MailIds, initially null.
 */
namespace Server.Models.Request;

[WireRecord]
public sealed class RqDeleteMailsModel : RequestModelBase
{
    public List<string>? MailIds;
}
