namespace Server.Models.Request;

[WireRecord]
public sealed class RqRedeemModel : RequestModelBase
{
    public string? Code;
}
