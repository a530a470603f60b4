/*
 * Keeps one round's count of opened boxes and its claimed progress rewards; EventId tells the
 * round.
 */
namespace Server.Models.Data;

[WireRecord]
public sealed class SecretBoxEvent : IRoundRecord
{
    public string? EventId;
    public int OpenBoxCount;

    /// <summary>Counted from 0.</summary>
    public List<int>? ProgressRewardClaimedList;

    string? IRoundRecord.Round => EventId;
}
