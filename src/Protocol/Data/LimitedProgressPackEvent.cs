namespace Server.Models.Data;

[WireRecord]
public sealed class LimitedProgressPackEvent : IRoundRecord
{
    public string? EventId;

    /// <summary>Stages, counted from 0.</summary>
    public List<int>? ClaimedRewardIdList;

    /// <summary>While the activity runs.</summary>
    public int SpendDiamondAmount;

    /// <summary>While the activity runs.</summary>
    public int PurchaseDiamondAmount;

    string? IRoundRecord.Round => EventId;
}
