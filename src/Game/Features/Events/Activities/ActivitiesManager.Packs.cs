using Quorvel.UI;

namespace Quorvel.Activities;

// What is on sale for a while: one pack, gifts for spending, and boxes with a surprise.
public sealed partial class ActivitiesManager
{
    /// <summary>Travels with a purchase: the round in which it was made. The goods may be delivered when another round runs, or none.</summary>
    public const string RoundOfPurchase = "ActivityID";

    public EntityActivityLimitedPack.Data? LimitedPackConfig { get; private set; }

    public EntityPackage.Data? LimitedPackPackageConfig { get; private set; }

    /// <summary>Stays after the end, for a payment that comes late.</summary>
    public string LimitedPackPurchaseId { get; private set; } = "";

    /// <summary>The player has seen the offer in this run.</summary>
    public bool IsLimitedPackClick { get; set; }

    public EntityActivityLimitedProgressPack.Data? LimitedProgressPackConfig { get; private set; }

    public EntityActivitySecretBox.Data? SecretBoxConfig { get; private set; }

    public string? SecretBoxPurchaseId => Tables.SecretBoxProductId;

    public void RefreshLimitedPackConfig()
    {
        LimitedPackConfig = FindRunning(Tables.ActivityLimitedPack, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        if (LimitedPackConfig is not { } row)
            return;
        if (Player.LimitedPackEventId != row.ActivityID)
            Player.StartLimitedPackActivity(row);
        LimitedPackPurchaseId = row.ProductId;
        LimitedPackPackageConfig = Tables.GetActivityPackageData(row.ProductId);
    }

    public void CheckLimitedPackState()
    {
        RefreshLimitedPackConfig();
        TamberEventManager.Raise(new LimitedPackOpenOrCloseEvent());
    }

    public bool IsLimitedPackActive()
    {
        RefreshLimitedPackConfig();
        return LimitedPackConfig is not null && !Player.IsLimitedPackPurchased;
    }

    public int GetLimitedPackLeftTime() => LeftTime(LimitedPackConfig?.EndTime, () =>
    {
        Player.TryCloseLimitedPackActivity();
        RefreshLimitedPackConfig();
    });

    public void BuyLimitedPack(PayOrigin origin)
    {
        RefreshLimitedPackConfig();
        if (LimitedPackConfig is not { } row)
            return;
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(Tables.GetActivityPackageData(row.ProductId), origin, new() { [RoundOfPurchase] = row.ActivityID });
    }

    /// <summary>Sold by this offer in one round or another.</summary>
    public static bool IsLimitedPack(string productId) => Tables.ActivityLimitedPack.Exists(row => row.ProductId == productId);

    /// <param name="round">In which it was bought; null when nobody knows, and then only the running one can be meant.</param>
    public void PurchaseLimitedPackSuccessCallBack(string LimitedPackPurchaseID, string? round = null)
    {
        // The start-up delivers what the store has kept, and looks at the events only later.
        RefreshLimitedPackConfig();
        if (round is null && LimitedPackPurchaseID != LimitedPackPurchaseId)
        {
            LogUtil.Error("[LimitedPack] PurchaseLimitedPackSuccess id not correct! id is " + LimitedPackPurchaseID + ", correct Purchase ID is " + LimitedPackPurchaseId);
            return;
        }
        Player.PurchaseLimitedPackActivity(round);
        CheckLimitedPackState();
    }

    public void RefreshLimitedProgressPackConfig()
    {
        LimitedProgressPackConfig = FindRunning(Tables.ActivityLimitedProgressPack, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        if (LimitedProgressPackConfig is { } row && Player.LimitedProgressPackEventId != row.ActivityID)
            Player.StartNewLimitedProgressPackActivity(row);
    }

    public void CheckLimitedProgressPackState()
    {
        RefreshLimitedProgressPackConfig();
        TamberEventManager.Raise(new LimitedProgressPackOpenOrCloseEvent());
    }

    public bool IsLimitedProgressPackActive()
    {
        RefreshLimitedProgressPackConfig();
        return LimitedProgressPackConfig is not null;
    }

    public int GetLimitedProgressPackLeftTime() => LeftTime(LimitedProgressPackConfig?.EndTime, () =>
    {
        Player.TryCloseLimitedProgressPackActivity();
        RefreshLimitedProgressPackConfig();
    });

    public void RefreshSecretBoxConfig()
    {
        SecretBoxConfig = FindRunning(Tables.ActivitySecretBox, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        if (SecretBoxConfig is not { } row)
            return;
        if (Player.SecretBoxEventId != row.ActivityID)
            Player.StartNewSecretBoxActivity(row);
        LogUtil.Debug("SecretBoxConfig Get Refresh");
    }

    public void CheckSecretBoxState()
    {
        RefreshSecretBoxConfig();
        TamberEventManager.Raise(new SecretBoxEventOpenOrCloseEvent());
    }

    public bool IsSecretBoxActive()
    {
        RefreshSecretBoxConfig();
        return SecretBoxConfig is not null;
    }

    public int GetSecretBoxLeftTime() => LeftTime(SecretBoxConfig?.EndTime, () =>
    {
        Player.TryCloseSecretBoxActivity();
        RefreshSecretBoxConfig();
    });

    /// <param name="iapId">The product of the box.</param>
    public void BuySecretBox(PayOrigin origin, string iapId)
    {
        RefreshSecretBoxConfig();
        if (SecretBoxConfig is { } row)
            OrvaneIAPUtility.Instance.ProcessShopPackPayment(Tables.GetActivityPackageData(iapId), origin, new() { [RoundOfPurchase] = row.ActivityID });
    }

    /// <summary>Drawn by weight.</summary>
    /// <param name="round">The round in which the box was bought; null for the running one. Without a round there is no reward.</param>
    public ItemGroup? GetSecretBoxRandomReward(string? round = null)
    {
        RefreshSecretBoxConfig();
        return (round is null ? SecretBoxConfig : Tables.GetActivitySecretBox(round)) is { RandomRewardId.Count: > 0 } row
            && PickByWeight(row.RandomRewardPercentage, Random.Shared.NextSingle() * row.RandomRewardPercentage.Sum()) is var index
            ? new ItemGroup(row.RandomRewardId[index], row.RandomRewardCount[index])
            : null;
    }

    /// <summary>The full sum, which no part holds, draws the first.</summary>
    internal static int PickByWeight(List<float> weights, float draw)
    {
        var sum = 0f;
        return Math.Max(0, weights.FindIndex(weight => draw < (sum += weight)));
    }
}
