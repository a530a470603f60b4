namespace Server.Models.Request;

/// <summary>No call of the game sends this.</summary>
[WireRecord]
public sealed class RqPEPModel : RequestModelBase
{
    public string? PI;
    public string? SFC;
    public string? PL;
}
