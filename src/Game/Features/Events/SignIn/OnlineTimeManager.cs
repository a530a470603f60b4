using System.Numerics;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UserData;

/// <summary>An hourly gift was taken.</summary>
public sealed class PopOnlineTimeRewardCollectEvent : TamberGameEvent;

/// <summary>Views of these gifts draw anew.</summary>
public sealed class PopOnlineTimeRewardRefreshEvent : TamberGameEvent;

/// <summary>
/// The hourly gifts: the first waits each day, each further one unlocks some time after the newest was taken. Subscribers have a
/// second row beside it; both go by one clock.
/// </summary>
public sealed class OnlineTimeManager : SimpleSingleton<OnlineTimeManager>
{
    public const int ONLINE_REWARD_COUNT = 3;
    private const int AllBits = (1 << ONLINE_REWARD_COUNT) - 1;

    public TimeSpan OnlineTimeInterval { get; } = TimeSpan.FromHours(DataEntityManager.Instance.GetKVFloat("OnlineInfo"));

    /// <summary>Gifts that can unlock in a day.</summary>
    public int MaxCount => DataEntityManager.Instance.GetKVInt("OnlineInfo");

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private long Interval => TimeUtil.ToMilliseconds(OnlineTimeInterval);

    /// <summary>Another gift will unlock by itself.</summary>
    public bool StartOnlineTime() => Interval > 0 && (TimeUtil.MilliTimestamp - Player.GameOnlineStartTicks) / Interval <= 0
        && Player.TargetEnableCount is var step && step >= 1 && step < MaxCount;

    /// <summary>Until the next gift unlocks; below 1 once it has.</summary>
    public long NextRewardMillSeconds()
    {
        if (GetNormalFinishCount() >= ONLINE_REWARD_COUNT)
            return 1;
        if (Player.GameOnlineStartTicks == 0)
            return Interval;
        // The clock went back: nobody waits longer than once.
        if (TimeUtil.MilliTimestamp < Player.GameOnlineStartTicks)
            Player.GameOnlineStartTicks = TimeUtil.MilliTimestamp;
        return Interval + Player.GameOnlineStartTicks - TimeUtil.MilliTimestamp;
    }

    /// <summary>The last gift that can be taken, from 0.</summary>
    public int OnlineRewardEnabledCount() => Player.TargetEnableCount is var step && step >= 1 && NextRewardMillSeconds() >= 1 ? step - 1 : step;

    public void FinishOneOnlineTimeReward(int index, bool isVIP)
    {
        if (isVIP)
            Player.OnlineTimeRewardVIPRecord |= 1 << index;
        else
            Player.OnlineTimeRewardRecord |= 1 << index;
        if (index == Player.TargetEnableCount)
        {
            Player.GameOnlineStartTicks = TimeUtil.MilliTimestamp;
            Player.TargetEnableCount++;
        }
        Player.UpdateDirtyFlag();
    }

    public void FinishNormalReward(int index) => FinishOneOnlineTimeReward(index, false);

    public void FinishVIPReward(int index) => FinishOneOnlineTimeReward(index, true);

    public bool IsRewardCollected(int index, bool isVIP) => (Record(isVIP) & 1 << index) != 0;

    public int GetFinishCount(bool isVIP) => BitOperations.PopCount((uint)(Record(isVIP) & AllBits));

    public int GetNormalFinishCount() => GetFinishCount(false);

    public int GetVIPFinishCount() => GetFinishCount(true);

    /// <summary>The gift after the highest that was taken; 1 before the first.</summary>
    public int GetRewardCollectIndex(bool isVIP) => Math.Max(1, 32 - BitOperations.LeadingZeroCount((uint)(Record(isVIP) & AllBits)));

    public bool HasClaimedEnabled(bool isVIP) => (1 << OnlineRewardEnabledCount() + 1) - 1 is var enabled && (Record(isVIP) & enabled) == enabled;

    public bool IsAllEnabledClaimed() => OnlineRewardEnabledCount() is var enabled && GetNormalFinishCount() > enabled
        && (!Player.HasSubscriptionRights || GetVIPFinishCount() > enabled);

    public bool IsAllRewardClaimed() => GetNormalFinishCount() >= MaxCount && (!Player.HasSubscriptionRights || GetVIPFinishCount() >= MaxCount);

    private static int Record(bool isVIP) => isVIP ? Player.OnlineTimeRewardVIPRecord : Player.OnlineTimeRewardRecord;
}
