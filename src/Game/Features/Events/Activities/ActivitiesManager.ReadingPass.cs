using Quorvel.RedpointSystem;
using Quorvel.UI;
using Server.Models.Request;

namespace Quorvel.Activities;

public enum LisenceLevelupType
{
    ExpUp,
    DiamondUp,
}

/// <summary>Experience or level of the season changed.</summary>
public sealed class ReadingRewardExpUpEvent : TamberGameEvent;

/// <summary>The season's licence has been bought.</summary>
public sealed class ReadingRewardLicenseSuccessEvent : TamberGameEvent;

/// <summary>The view of the season draws anew.</summary>
public sealed class RefreshSubviewReadingRewardEvent : TamberGameEvent;

// Reading brings experience, experience brings levels, and each level has a gift; those who bought the licence get a second one.
public sealed partial class ActivitiesManager
{
    public const string ReadingLicensePurchaseId = "ReadingLicense";

    /// <summary>The tasks that count in this season.</summary>
    public EntityActivityReadingReward.Data? ReadingRewardConfig { get; private set; }

    public void CheckReadingRewardTask(EntityActivityTask.Data task, SceneObject? targetObject)
    {
        if (!Player.IsInReadingRewardDuration())
            return;
        // The next season may have another plan.
        if (ReadingRewardConfig?.ActivityID != Player.ReadingRewardConfigId)
            ReadingRewardConfig = Tables.GetActivityReadingReward();
        if (ReadingRewardConfig?.TaskID.Contains(task.TaskID) != true)
            return;
        Player.AddReadingRewardExp(task.Count);
        TryUpgradeLevel();
    }

    /// <summary>As many levels as the experience pays for.</summary>
    public void TryUpgradeLevel()
    {
        var rows = Tables.LoadReadingRewards();
        var (level, exp) = (Player.ReadingRewardLevel, Player.ReadingRewardExp);
        if (level >= rows.Count)
            return;
        int cost = 0, levels = 0;
        while (level + levels < rows.Count && rows.Find(row => row.LevelID == level + levels + 1) is { } next && exp >= cost + next.RequiredExp)
        {
            cost += next.RequiredExp;
            levels++;
        }
        if (levels == 0)
            TamberEventManager.Raise(new ReadingRewardExpUpEvent());
        else
            RequestUpgradeReadingLicense(levels, 0, cost, static () => TamberEventManager.Raise(new ReadingRewardExpUpEvent()), null);
    }

    /// <param name="diamondCostUnit">For each level; 0 when experience pays.</param>
    public void RequestUpgradeReadingLicense(int increaseNum, int diamondCostUnit, int costExp, Action? onSuccess, Action? onFailed)
    {
        if (Player.ReadingRewardId < 1)
            return;
        if (diamondCostUnit == 0 && costExp != 0)
        {
            Upgrade();
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        var level = Player.ReadingRewardLevel;
        Player.RequestUpgradeReadingLicense(level, level + increaseNum, Tables.LoadReadingRewards().Count, diamondCostUnit, () =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            Upgrade();
        }, onFailed);

        void Upgrade()
        {
            Player.UpgradeReadingRewardLevel(costExp, increaseNum);
            AnalyticsUtility.LisenceLevelup(diamondCostUnit > 0 ? LisenceLevelupType.DiamondUp : LisenceLevelupType.ExpUp);
            AnalyticsUtility.UpdateReadingLisenceProperty();
            onSuccess?.Invoke();
        }
    }

    public void BuyReadingLicense(PayOrigin origin) => OrvaneIAPUtility.Instance.ProcessShopPackPayment(Tables.GetStoreInfoData(ReadingLicensePurchaseId), origin,
        new() { ["ReadingLicenseId"] = $"{Player.ReadingRewardId}" });

    public void RequestClaimBasicReadingLicenseRewards(Dictionary<int, RewardsTuple> freeRewards, List<ItemGroup> bonusPacks,
        Action? onSuccess = null, Action? onFailed = null) =>
        RequestClaimReadingLicenseRewards(freeRewards, null, bonusPacks, onSuccess, onFailed);

    public void RequestClaimUpgradeReadingLicenseRewards(Dictionary<int, RewardsTuple> advancedRewards, List<ItemGroup> bonusPacks,
        Action? onSuccess = null, Action? onFailed = null) =>
        RequestClaimReadingLicenseRewards(null, advancedRewards, bonusPacks, onSuccess, onFailed);

    /// <param name="freeRewards">By level, like those for the licence.</param>
    /// <param name="bonusPacks">Of the same levels.</param>
    public void RequestClaimReadingLicenseRewards(Dictionary<int, RewardsTuple>? freeRewards, Dictionary<int, RewardsTuple>? advancedRewards, List<ItemGroup> bonusPacks,
        Action? onSuccess = null, Action? onFailed = null)
    {
        if (Player.ReadingRewardId < 1)
            return;
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        var (hasFree, hasAdvanced) = (freeRewards is { Count: > 0 }, advancedRewards is { Count: > 0 });
        var (season, level) = (Player.ReadingRewardId, Player.ReadingRewardLevel);
        Player.RequestClaimReadingLicenseRewards(level, Tables.LoadReadingRewards().Count, freeRewards, advancedRewards, (diamonds, tickets, coins) =>
        {
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            Player.AddBonusPacks(bonusPacks);
            // The next season may have begun meanwhile, and its gifts are all still there.
            if (Player.ReadingRewardId == season)
                Player.UpdateLicenseRewards(hasFree ? level : 0, !hasFree || hasAdvanced ? level : 0);
            ShowRewards([new ItemGroup(Item.Coin, coins), new ItemGroup(Item.Ticket, tickets), new ItemGroup(Item.Diamond, diamonds)], bonusPacks);
            AnalyticsUtility.UpdateReadingLisenceProperty();
            onSuccess?.Invoke();
        }, onFailed);
    }

    /// <summary>The season's clock has run out.</summary>
    public void CountDownEnd()
    {
        TamberEventManager.Raise(new ReadingRewardOpenOrCloseEvent());
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.ReadingReward);
    }

    public void ActivityFinsihTip() => UITipCache.Instance.AddTipsDict(FinishTip);

    private static void ShowRewards(List<ItemGroup> money, List<ItemGroup> bonusPacks)
    {
        money.RemoveAll(static item => item.ItemCount == 0);
        if (money.Count == 0)
        {
            TamberEventManager.Raise(new RefreshSubviewReadingRewardEvent());
            return;
        }
        if (WindowManager.Instance?.LoadPanel<UIPopCommonReward>(nameof(UIPopCommonReward)) is not { } view)
            return;
        view.SetRewards([.. money, .. bonusPacks]);
        view.SetCloseAction(static () => TamberEventManager.Raise(new RefreshSubviewReadingRewardEvent()));
        view.Open();
    }
}
