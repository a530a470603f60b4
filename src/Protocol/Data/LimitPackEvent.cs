/*
 * Records whether the pack of one round was bought; EventId tells the round.
 */
namespace Server.Models.Data;

[WireRecord]
public sealed class LimitPackEvent : IRoundRecord
{
    public string? EventId;
    public bool Purchased;

    string? IRoundRecord.Round => EventId;
}
