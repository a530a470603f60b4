using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;

namespace Quorvel.UserData;

/// <summary>The season in which reading itself is rewarded, and how far the player is in it. The season is the same for all players.</summary>
internal sealed class ReadingSeason(Func<EventModule> events, Action onChange)
{
    /// <summary>From the server, after the login; null between two seasons.</summary>
    public ReadingLicenseModel? Plan { get; set; }

    public ReadingLicenseEvent License => events().ReadingLicenseEvent;

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long Start => Math.Max(0, (Plan?.StartTime ?? 0) / 1000);

    /// <summary>Unix seconds; 0 without a season.</summary>
    public long End => Math.Max(0, (Plan?.EndTime ?? 0) / 1000);

    public long SecondsLeft => Plan is null ? 0 : Math.Max(0, Plan.EndTime / 1000 - TimeUtil.Timestamp);

    /// <summary>From the season's first second to its last.</summary>
    public bool IsRunning => Plan is not null && TimeUtil.Timestamp is var now && Start <= now && now <= End;

    /// <summary>A new season begins for the player at level 0. One that is back goes on.</summary>
    public void Renew()
    {
        if (Plan is null || License.Id == Plan.Id)
            return;
        var last = License;
        events().ReadingLicenseEvent = Rounds.TurnTo($"{Plan.Id}", License, events().Earlier.ReadingLicenses, () => new() { Id = Plan.Id });
        // One for a later season was bought by a clock that was ahead. It is paid, and nobody waits for that season.
        License.IsAdvanced |= last.IsAdvanced && last.Id > Plan.Id;
        onChange();
        TamberEventManager.Raise(new ReadingRewardOpenOrCloseEvent());
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
        AnalyticsUtility.UpdateReadingLisenceProperty();
    }

    /// <summary>
    /// Gives the licence of the running season, also when another season was named as the purchase began. The named one gets its licence, too:
    /// perhaps only the clock has changed.
    /// </summary>
    public void Buy(int named)
    {
        if (Plan is null)
        {
            LogUtil.Error("ReadingLicenseModel is null!");
            return;
        }
        Renew();
        License.IsAdvanced = true;
        if (Rounds.Find($"{named}", License, events().Earlier.ReadingLicenses) is { } license)
            license.IsAdvanced = true;
        onChange();
    }

    public void AddExp(int exp)
    {
        // The first story may be read before the lobby has begun the season.
        Renew();
        License.Exp += exp;
        onChange();
    }

    public void Upgrade(int costExp, int increaseLevel)
    {
        License.Level += increaseLevel;
        License.Exp -= costExp;
        onChange();
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
    }

    /// <summary>The levels up to which rewards were taken; 0 leaves one as it is.</summary>
    public void SetRewarded(int free, int advanced)
    {
        if (free > 0)
            License.FreeLicenseRewards = (ulong)free;
        if (advanced > 0)
            License.AdvancedLicenseRewards = (ulong)advanced;
        onChange();
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
        TamberEventManager.Raise(new ReadingRewardBtnRefreshEvent());
    }
}
