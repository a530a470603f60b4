namespace Server.Models.Data;

[WireRecord]
public sealed class ABTestModule
{
    public string? GroupName;
    public byte? Value;
}
