namespace Server.Models.Data;

/// <summary>Today's hourly gifts, a bit for each one collected.</summary>
[WireRecord]
public sealed class OnlineRewardData
{
    public int OnlineTimeRewardRecord;

    /// <summary>The subscribers' track.</summary>
    public int OnlineTimeRewardVIPRecord;

    public int TargetEnableCount;

    /// <summary>When the wait for the next reward began, in Unix milliseconds; 0 = not yet.</summary>
    public long GameOnlineStartTicks;
}
