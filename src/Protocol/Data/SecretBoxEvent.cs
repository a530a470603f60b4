namespace Server.Models.Data;

[WireRecord]
public sealed class SecretBoxEvent
{
    public string? EventId;
    public int OpenBoxCount;

    /// <summary>Counted from 0.</summary>
    public List<int>? ProgressRewardClaimedList;
}
