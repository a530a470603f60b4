using Quorvel.RedpointSystem;
using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>Seven gifts for seven days while the activity runs. The days count from the first gift that is taken.</summary>
public sealed class UIPopSignInSevenDays : SevenDayPopup
{
    [Field] private bool HasCountDown = true;

    /// <summary>For those who tap without anything to take.</summary>
    [Field] private string CannotClaimTip = "";

    protected override int Claimed => Player.SignInSevenDaysClaimedDays;

    protected override int Reachable =>
        Player.SignInSevenDaysStartLoginDay == 0 ? 1 : Math.Min(Player.TotalLoginDays - Player.SignInSevenDaysStartLoginDay + 1, LastDay);

    protected override IReadOnlyList<ItemGroup>? ItemsOf(int day) => ActivitiesManager.Instance.SignInSevenDaysReward.GetValueOrDefault(day);

    protected override void Request(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>> onSuccess, Action onFailed) =>
        Player.RequestClaimSpecial7DaysRewards(startDay, endDay, rewards, onSuccess, onFailed);

    protected override void OnClaimed(List<int> days, List<List<ItemGroup>> rewards)
    {
        var gifts = days.Select(day => ItemsOf(day)!.ToList()).ToList();
        var coins = gifts.Sum(static items => items.Where(static item => item.ItemId == (int)Item.JigsawCoin).Sum(static item => item.ItemCount));
        if (coins > 0)
        {
            // The server keeps no puzzle coins, so its answer doesn't name them.
            Player.SetPuzzleCoinData(coins, true, nameof(ItemSource.res_LimitActivity_Login), false);
            rewards.Clear();
            rewards.AddRange(gifts);
        }
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.SignInSevenDays);
    }

    protected override void TellNothingToClaim() => UITipCache.Instance.AddTipsDict(CannotClaimTip);

    protected override bool ShowTimeLeft(UITextLocalization label)
    {
        if (!HasCountDown)
            return true;
        ActivitiesManager.Instance.SetSignInSevenDaysLeftDayString(label, false);
        return ActivitiesManager.Instance.GetSignInSevenDaysLeftTime() >= 1;
    }
}
