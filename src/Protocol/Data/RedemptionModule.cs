namespace Server.Models.Data;

/// <summary>Gift codes that the player has redeemed.</summary>
[WireRecord]
public sealed class RedemptionModule
{
    public int RedemptionTimes;

    /// <summary>By code.</summary>
    public Dictionary<string, RedemptionRecord> RedemptionRecords = [];
}
