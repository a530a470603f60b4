namespace Server.Models.Data;

[WireRecord]
public sealed class LimitPackEvent
{
    public string? EventId;
    public bool Purchased;
}
