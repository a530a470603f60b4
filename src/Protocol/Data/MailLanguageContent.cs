/*
 * Holds a mail's texts in one language; MailModel keys them by language name.
 */
namespace Server.Models.Data;

[WireRecord]
public sealed class MailLanguageContent
{
    public string? Title;
    public string? SubTitle;
    public string? Description;
    public string? CustomSignature;
}
