using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>A new player's first seven days in the game.</summary>
public sealed class UIPopNewHandDayReward : SevenDayPopup
{
    protected override int Claimed => Player.FirstSevenDaysRewardClaimedDay;

    protected override int Reachable => Math.Min(Player.TotalLoginDays, LastDay);

    protected override IReadOnlyList<ItemGroup>? ItemsOf(int day) =>
        DataEntityManager.Instance.GetNewHandDayRewardDic().GetValueOrDefault(day) is { } row ? ActivitiesManager.GetItemGroup(row.ItemList, row.ItemCount) : null;

    protected override string NameOf(int day) => DataEntityManager.Instance.GetNewHandDayRewardDic()[day].Name;

    protected override void Request(int startDay, int endDay, Dictionary<int, RewardsTuple> rewards, Action<List<List<ItemGroup>>> onSuccess, Action onFailed) =>
        Player.RequestClaim1st7DaysRewards(startDay, endDay, rewards, onSuccess, onFailed);
}
