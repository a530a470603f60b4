namespace Server.Models.Request;

[WireRecord]
public sealed class RqReadingLicenseReward : RequestModelBase
{
    /// <summary>The running season.</summary>
    public int Id;

    public int CurrentLevel;
    public int MaxLevel;

    /// <summary>The player owns the advanced licence.</summary>
    public bool IsAdvanced;

    /// <summary>By level; null when only the advanced track is claimed.</summary>
    public Dictionary<int, RewardsTuple>? FreeRewards;

    /// <summary>By level; null when only the free track is claimed.</summary>
    public Dictionary<int, RewardsTuple>? AdvancedRewards;
}
