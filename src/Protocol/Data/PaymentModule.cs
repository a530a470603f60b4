namespace Server.Models.Data;

/// <summary>
/// What the player has paid and what that bought. Amounts are US cents; times are Unix seconds, but for the two
/// subscription dates in UTC ticks.
/// </summary>
[WireRecord]
public sealed class PaymentModule
{
    public long TotalPayAmount;
    public int TotalPayTimes;
    public long LatestPaidTime;

    /// <summary>The purchase journal, by order id.</summary>
    public Dictionary<string, IAPData> UnhandledPayment = [];

    /// <summary>No time: 1 while a store subscription is active, else 0.</summary>
    public long SubscriptionCardExpireTime;

    /// <summary>Of the earlier diamond card.</summary>
    public long DiamondCardExpireTime;

    public bool IsDiamondCardActive;

    /// <summary>Purchases by store product.</summary>
    public Dictionary<string, int> StorePayTimes = [];

    /// <summary>Ticks; 0 = none.</summary>
    public long LastSubscriptionTime;

    public int FirstPayAmount;
    public long FirstPayTime;
    public long DailyPayAmount;

    /// <summary>The most that was ever paid in one day.</summary>
    public long DailyMaxPayAmount;

    public int MaxSinglePayAmount;

    /// <summary>Days with a payment.</summary>
    public int TotalPayDays;

    /// <summary>0 = never; the first one earns a reward.</summary>
    public long FirstSubscriptionTime;

    public int TotalDiamondCardTimes;
    public long LatestDiamondCardRewardTime;
    public UserGrouping Grouping;
    [OffWire] public List<int> PaymentRecord = [];

    /// <summary>0 while one-time packages are offered, 1 once packages are limited in time.</summary>
    public int DisposableProcess;

    /// <summary>In the current stage's table of packages; 0 = none yet.</summary>
    public int LastPackageOrder;

    /// <summary>When the offer on show began.</summary>
    public long LastPackagePopTime;

    /// <summary>Login days at the latest purchase.</summary>
    public int LatestPaidLoginDays;

    /// <summary>The package on offer has been bought.</summary>
    public bool IsPackageBought;

    /// <summary>The free diamonds in the balance; spending takes bought ones first.</summary>
    public int FreeDiamond;

    /// <summary>The bought diamonds in the balance.</summary>
    public int PayDiamond;

    /// <summary>Ticks; 0 = none.</summary>
    public long ExpireSubscriptionTime;

    /// <summary>By story code.</summary>
    public Dictionary<string, DayPassInfo> DayPasses = [];

    public long DiamondCardExpireTimeV2;
    public int LastVIPCardType;

    /// <summary>The story of the latest free day pass, which the next draw leaves out.</summary>
    public string? DayPassLastStoryCode;

    /// <summary>How often each story was drawn for a free day pass.</summary>
    public Dictionary<string, int> DayPassStorySelectedTimes = [];
}

/// <summary>How much a player has paid so far, by a configured limit.</summary>
public enum UserGrouping
{
    Free,
    LowValue,
    HighValue,
}
