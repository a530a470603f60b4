namespace Server.Models.Response;

[WireRecord]
public sealed class RpPEVModel : ResponseModelBase
{
    public string? OI;
    public string? PI;
    public string? XOI;
    public string? OS;
    public string? LA;
    public bool CS;
    public long UT;
    public bool SB;
}
