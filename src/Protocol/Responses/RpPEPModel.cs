namespace Server.Models.Response;

[WireRecord]
public sealed class RpPEPModel : ResponseModelBase
{
    public string? OI;
    public string? CU;
    public string? T;
    public string? XOI;
}
