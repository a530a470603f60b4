using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>Seven gifts for somebody who was away for long.</summary>
public sealed class UIPopReturnReward : SevenDayPopup
{
    protected override int Claimed => Player.ReturnRewardClaimedDayCount;

    protected override int Reachable => Math.Min(Player.TotalLoginDays - Player.ReturnRewardStartedDay + 1, LastDay);

    protected override IReadOnlyList<ItemGroup>? ItemsOf(int day) => ActivitiesManager.Instance.ReturnRewardDict.GetValueOrDefault(day);

    protected override void Request(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>> onSuccess, Action onFailed) =>
        Player.RequestClaimReturn7DaysRewards(startDay, endDay, rewards, onSuccess, onFailed);

    protected override void TellNothingToClaim() => UITipCache.Instance.AddTipsDict("RETURN_REWARD_HAS_CLAIMED");

    protected override bool ShowTimeLeft(UITextLocalization label)
    {
        ActivitiesManager.Instance.SetReturnRewardLeftDayString(label, false);
        return ActivitiesManager.Instance.GetReturnRewardLeftTime() >= 1;
    }
}
