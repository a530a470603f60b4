namespace Server.Models.Request;

[WireRecord]
public sealed class RqUserEmailBindModel : RequestModelBase
{
    public string? Email;
    public string? Code;
}
