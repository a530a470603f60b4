using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;

namespace Quorvel.UserData;

// The season in which reading itself is rewarded.
public sealed partial class PlayerDataManager
{
    /// <summary>From the server, after the login; null between two seasons.</summary>
    private ReadingLicenseModel? readingLicense;

    private ReadingLicenseEvent License => Events.ReadingLicenseEvent;

    /// <summary>The season; 0 without one.</summary>
    public int ReadingRewardId => readingLicense?.Id ?? 0;

    /// <summary>The plan of the season's rewards; 0 without a season.</summary>
    public int ReadingRewardConfigId => readingLicense?.BonusPlan ?? 0;

    public int ReadingRewardLevel => License.Level;

    public int ReadingRewardExp => License.Exp;

    /// <summary>The licence has been bought.</summary>
    public bool ReadingRewardIsAdvanced => License.IsAdvanced;

    /// <summary>The level up to which rewards were taken.</summary>
    public int ReadingRewardFreeLicenseRewards => (int)License.FreeLicenseRewards;

    public int ReadingRewardAdvancedLicenseRewards => (int)License.AdvancedLicenseRewards;

    public void InitReadingLicenseModel(ReadingLicenseModel? model) => readingLicense = model;

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardStartTime() => Math.Max(0, (readingLicense?.StartTime ?? 0) / 1000);

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardEndTime() => Math.Max(0, (readingLicense?.EndTime ?? 0) / 1000);

    /// <summary>Seconds.</summary>
    public long GetaLeftReadingRewardTime() => readingLicense is null ? 0 : Math.Max(0, readingLicense.EndTime / 1000 - TimeUtil.Timestamp);

    /// <summary>Reading is rewarded now, from the season's first second to its last.</summary>
    public bool IsInReadingRewardDuration() =>
        readingLicense is not null && TimeUtil.Timestamp is var now && GetaReadingRewardStartTime() <= now && now <= GetaReadingRewardEndTime();

    public bool IsReadingRewardFreeRewarded(int level) => License.IsFreeRewarded(level);

    public bool IsReadingRewardAdvancedRewarded(int level) => License.IsAdvancedRewarded(level);

    public bool SetReadingRewardFreeRewarded(int level) => License.SetFreeRewarded(level);

    public bool SetReadingRewardAdvancedRewarded(int level) => License.SetAdvancedRewarded(level);

    /// <summary>A new season begins for the player at level 0.</summary>
    public void RefreshNewReadingRewardActive()
    {
        if (readingLicense is null || License.Id == readingLicense.Id)
            return;
        Change(() => Events.ReadingLicenseEvent = new ReadingLicenseEvent { Id = readingLicense.Id });
        TamberEventManager.Raise(new ReadingRewardOpenOrCloseEvent());
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
        AnalyticsUtility.UpdateReadingLisenceProperty();
    }

    /// <summary>Bought for the running season, whichever was named when the purchase began.</summary>
    public void AddReadingRewardLicense(int id)
    {
        if (readingLicense is null)
        {
            LogUtil.Error("ReadingLicenseModel is null!");
            return;
        }
        RefreshNewReadingRewardActive();
        Change(() => License.IsAdvanced = true);
    }

    public void AddReadingRewardExp(int exp) => Change(() => License.Exp += exp);

    public void UpgradeReadingRewardLevel(int costExp, int increaseLevel)
    {
        Change(() =>
        {
            License.Level += increaseLevel;
            License.Exp -= costExp;
        });
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
    }

    /// <summary>The levels up to which rewards were taken; 0 leaves one as it is.</summary>
    public void UpdateLicenseRewards(int freeLicenseRewards, int advancedLicenseRewards)
    {
        Change(() =>
        {
            if (freeLicenseRewards > 0)
                License.FreeLicenseRewards = (ulong)freeLicenseRewards;
            if (advancedLicenseRewards > 0)
                License.AdvancedLicenseRewards = (ulong)advancedLicenseRewards;
        });
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
        TamberEventManager.Raise(new ReadingRewardBtnRefreshEvent());
    }
}
