namespace Server.Models.Response;

[WireRecord]
public sealed class RpRefreshConfigModel : ResponseModelBase
{
    public string? Message;
}
