using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// The season in which reading itself is rewarded.
public sealed partial class PlayerDataManager
{
    /// <summary>From the server, after the login; null between two seasons.</summary>
    private ReadingLicenseModel? readingLicense;

    /// <summary>The plan of the season's rewards; 0 without a season.</summary>
    public int ReadingRewardConfigId => readingLicense?.BonusPlan ?? 0;

    public void InitReadingLicenseModel(ReadingLicenseModel? model) => readingLicense = model;

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardStartTime() => Math.Max(0, (readingLicense?.StartTime ?? 0) / 1000);

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardEndTime() => Math.Max(0, (readingLicense?.EndTime ?? 0) / 1000);

    /// <summary>Reading is rewarded now, from the season's first second to its last.</summary>
    public bool IsInReadingRewardDuration() =>
        readingLicense is not null && TimeUtil.Timestamp is var now && GetaReadingRewardStartTime() <= now && now <= GetaReadingRewardEndTime();
}
