namespace Quorvel.UserData;

// The season in which reading itself is rewarded.
public sealed partial class PlayerDataManager
{
    private ReadingSeason? season;

    private ReadingSeason Season => season ??= new ReadingSeason(() => Events, SaveChange);

    /// <summary>The season; 0 without one.</summary>
    public int ReadingRewardId => Season.Plan?.Id ?? 0;

    /// <summary>The plan of the season's rewards; 0 without a season.</summary>
    public int ReadingRewardConfigId => Season.Plan?.BonusPlan ?? 0;

    public int ReadingRewardLevel => Season.License.Level;

    public int ReadingRewardExp => Season.License.Exp;

    /// <summary>The licence has been bought.</summary>
    public bool ReadingRewardIsAdvanced => Season.License.IsAdvanced;

    /// <summary>The level up to which rewards were taken.</summary>
    public int ReadingRewardFreeLicenseRewards => (int)Season.License.FreeLicenseRewards;

    public int ReadingRewardAdvancedLicenseRewards => (int)Season.License.AdvancedLicenseRewards;

    public void InitReadingLicenseModel(ReadingLicenseModel? model) => Season.Plan = model;

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardStartTime() => Season.Start;

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long GetaReadingRewardEndTime() => Season.End;

    /// <summary>Seconds.</summary>
    public long GetaLeftReadingRewardTime() => Season.SecondsLeft;

    /// <summary>Reading is rewarded now.</summary>
    public bool IsInReadingRewardDuration() => Season.IsRunning;

    public bool IsReadingRewardFreeRewarded(int level) => Season.License.IsFreeRewarded(level);

    public bool IsReadingRewardAdvancedRewarded(int level) => Season.License.IsAdvancedRewarded(level);

    public bool SetReadingRewardFreeRewarded(int level) => Season.License.SetFreeRewarded(level);

    public bool SetReadingRewardAdvancedRewarded(int level) => Season.License.SetAdvancedRewarded(level);

    public void RefreshNewReadingRewardActive()
    {
        Season.Renew();
        LookForNextSeason();
    }

    /// <summary>The server tells at the start which season runs. Whoever has left the game open since then hears here of the next one.</summary>
    public void LookForNextSeason()
    {
        if (Season.Plan is not null && Season.SecondsLeft == 0)
            RequestManager.Instance.FetchPlayerBaseInfo(reply =>
            {
                // The player may have left meanwhile.
                if (!IsValid())
                    return;
                InitReadingLicenseModel(reply.ReadingLicense ?? Season.Plan);
                Season.Renew();
            }, null);
    }

    public void AddReadingRewardLicense(int id) => Season.Buy(id);

    public void AddReadingRewardExp(int exp) => Season.AddExp(exp);

    public void UpgradeReadingRewardLevel(int costExp, int increaseLevel) => Season.Upgrade(costExp, increaseLevel);

    /// <summary>The levels up to which rewards were taken; 0 leaves one as it is.</summary>
    public void UpdateLicenseRewards(int freeLicenseRewards, int advancedLicenseRewards) => Season.SetRewarded(freeLicenseRewards, advancedLicenseRewards);
}
