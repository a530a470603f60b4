namespace Quorvel.Activities;

// Stories without tickets, and gifts for those who come day by day or come back.
public sealed partial class ActivitiesManager
{
    public EntityActivityKeyFree.Data? KeyFreeConfig { get; private set; }

    /// <summary>The player has seen the stories in this run.</summary>
    public bool IsKeyFreeeClick { get; set; }

    public EntityActivitySignInSevenDays.Data? SignInSevenDaysConfig { get; private set; }

    /// <summary>By day, from 1.</summary>
    public Dictionary<int, List<ItemGroup>> SignInSevenDaysReward { get; private set; } = [];

    public EntityActivityReturnReward.Data? ReturnRewardConfig { get; private set; }

    /// <summary>By day, from 1.</summary>
    public Dictionary<int, List<ItemGroup>> ReturnRewardDict { get; private set; } = [];

    public void RefreshKeyFreeConfig() =>
        KeyFreeConfig = FindRunning(Tables.ActivityKeyFree, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);

    public void CheckKeyFreeState()
    {
        RefreshKeyFreeConfig();
        TamberEventManager.Raise(new KeyFreeOpenOrCloseEvent());
    }

    public bool IsKeyFreeActive()
    {
        RefreshKeyFreeConfig();
        return KeyFreeConfig is not null;
    }

    public int GetKeyFreeLeftTime() => LeftTime(KeyFreeConfig?.EndTime, RefreshKeyFreeConfig);

    /// <summary>The story needs no ticket for now.</summary>
    public bool IsInKeyFreeActivity(string storyCode) => IsKeyFreeActive() && KeyFreeConfig!.Stories.Contains(storyCode);

    /// <summary>Null while none runs.</summary>
    public List<string>? GetKeyFreeActivityStories() => IsKeyFreeActive() ? [.. KeyFreeConfig!.Stories] : null;

    public void RefreshSignInSevenDaysConfig()
    {
        SignInSevenDaysConfig = FindRunning(Tables.ActivitySignInSevenDays, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        if (SignInSevenDaysConfig is not { } row)
            return;
        if (Player.SignInSevenDaysEventId != row.ActivityID)
            Player.StartSignInSevenDaysActivity(row);
        RefreshSignInSevenDaysReward();
    }

    public void RefreshSignInSevenDaysReward()
    {
        if (SignInSevenDaysConfig is { } row)
            SignInSevenDaysReward = RewardsByDay((row.ItemDay1, row.CountDay1), (row.ItemDay2, row.CountDay2), (row.ItemDay3, row.CountDay3),
                (row.ItemDay4, row.CountDay4), (row.ItemDay5, row.CountDay5), (row.ItemDay6, row.CountDay6), (row.ItemDay7, row.CountDay7));
    }

    public bool IsSignInSevenDaysActive()
    {
        RefreshSignInSevenDaysConfig();
        return SignInSevenDaysConfig is not null && Player.SignInSevenDaysClaimedDays < RewardDayMax;
    }

    public bool HasNewSignInSevenDaysActivityReward()
    {
        if (IsSignInSevenDaysActive())
            return Player.TotalLoginDays - Player.SignInSevenDaysStartLoginDay + 1 > Player.SignInSevenDaysClaimedDays;
        Player.TryCloseSignInSevenDaysActivity();
        return false;
    }

    public int GetSignInSevenDaysLeftTime() => LeftTime(SignInSevenDaysConfig?.EndTime, () =>
    {
        Player.TryCloseSignInSevenDaysActivity();
        RefreshSignInSevenDaysConfig();
    });

    public void RefreshReturnRewardDict()
    {
        ReturnRewardConfig = Tables.ActivityReturnReward.FirstOrDefault();
        if (ReturnRewardConfig is { } row)
            ReturnRewardDict = RewardsByDay((row.ItemDay1, row.CountDay1), (row.ItemDay2, row.CountDay2), (row.ItemDay3, row.CountDay3),
                (row.ItemDay4, row.CountDay4), (row.ItemDay5, row.CountDay5), (row.ItemDay6, row.CountDay6), (row.ItemDay7, row.CountDay7));
    }

    public bool CheckReturnRewardCanClaim() => Player.ReturnRewardClaimedDayCount is var claimed
        && Player.TotalLoginDays - Player.ReturnRewardStartedDay + 1 > claimed && claimed < RewardDayMax;

    /// <summary>Seconds; below 0 when it is over.</summary>
    public long GetReturnRewardLeftTime() => Tables.GetKVInt("ReturnRewardsLastDays") * (long)SecondsPerDay + Player.ReturnRewardTriggerTime - Now;
}
