using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// What the player has bought. Each subject is a class of its own in Payments; here are its names for everybody else.
public sealed partial class PlayerDataManager
{
    private PurchaseJournal? journal;
    private PaymentRecord? paid;
    private DiamondCard? diamondCard;
    private Subscription? subscription;

    /// <summary>By order id.</summary>
    public Dictionary<string, IAPData> VerifyIAPDic => Journal.Orders;

    public bool IsLegacyDiamondCardActive => TimeUtil.UtcNow < LegacyDiamondCardExpireTime;

    public DateTime LegacyDiamondCardExpireTime => Card.LegacyExpireTime;

    public bool IsDiamondCardActive { get => Card.IsActive; set => Card.IsActive = value; }

    /// <summary>UTC.</summary>
    public DateTime DiamondCardExpireTime { get => Card.ExpireTime; set => Card.ExpireTime = value; }

    public int TotalDiamondCardTimes { get => Payments.TotalDiamondCardTimes; set => Mark(Payments.TotalDiamondCardTimes = value); }

    /// <summary>UTC, as all times here.</summary>
    public DateTime LatestDiamondCardRewardTime => TimeUtil.DateTimeFromEpochWithSeconds(Payments.LatestDiamondCardRewardTime);

    /// <summary>The store reports an active subscription.</summary>
    public bool SubscriptionCardState { get => subscription?.IsCardOn ?? false; set => Subscribed.IsCardOn = value; }

    /// <summary>The server has said whether the subscription runs, and isn't being asked again.</summary>
    public bool IsSubscriptionVerified { get => subscription?.IsVerified ?? false; set => Subscribed.IsVerified = value; }

    public bool IsYearVipCardOn { get => subscription?.IsYearCard ?? false; set => Subscribed.IsYearCard = value; }

    public bool IsNormalVipCardOn { get => subscription?.IsNormalCard ?? false; set => Subscribed.IsNormalCard = value; }

    /// <summary>The server treats everybody as a subscriber.</summary>
    public bool IsSpecialPassEnabled { get; set; }

    public bool IsShortWeekVIP { get; set; }

    public int LastVIPCardType { get => Payments.LastVIPCardType; set => Mark(Payments.LastVIPCardType = value); }

    /// <summary>Ticks; 0 = none.</summary>
    public long LastSubscriptionTime { get => playerModel?.PaymentModule.LastSubscriptionTime ?? 0; set => Mark(Payments.LastSubscriptionTime = value); }

    /// <summary>Ticks; 0 = none.</summary>
    public long ExpireSubscriptionTime { get => Payments.ExpireSubscriptionTime; set => Mark(Payments.ExpireSubscriptionTime = value); }

    public bool IsInCurrentSubscriptionPeriod => subscription?.IsInPeriod ?? false;

    public bool IsInSubscription => subscription?.IsOn ?? false;

    /// <summary>Subscribers pay less and get more.</summary>
    public bool HasSubscriptionRights => IsSpecialPassEnabled || IsInSubscription;

    public bool HasYearSubscriptionRights => HasSubscriptionRights && IsYearVipCardOn;

    public DateTime FirstSubscriptionTime
    {
        get => TimeUtil.DateTimeFromEpochWithSeconds(Payments.FirstSubscriptionTime);
        set => Mark(Payments.FirstSubscriptionTime = TimeUtil.GetSecondsFromEpoch(value));
    }

    /// <summary>Cents, as all amounts here.</summary>
    public long TotalPayAmount => Payments.TotalPayAmount;

    public int FirstPayAmount { get => Payments.FirstPayAmount; set => Mark(Payments.FirstPayAmount = value); }

    public int MaxSinglePayAmount { get => Payments.MaxSinglePayAmount; set => Mark(Payments.MaxSinglePayAmount = value); }

    public long DailyPayAmount { get => Payments.DailyPayAmount; set => Mark(Payments.DailyPayAmount = value); }

    public long DailyMaxPayAmount { get => Payments.DailyMaxPayAmount; set => Mark(Payments.DailyMaxPayAmount = value); }

    public int TotalPayTimes => Payments.TotalPayTimes;

    public int TotalPayDays { get => Payments.TotalPayDays; set => Mark(Payments.TotalPayDays = value); }

    public DateTime LatestPaidTime => Paid.LatestPaidTime;

    public DateTime FirstPayTime => Paid.FirstPayTime;

    public int LatestPaidLoginDays => Payments.LatestPaidLoginDays;

    /// <summary>The stage of the offers.</summary>
    public int DisposableProcess { get => Payments.DisposableProcess; set => Mark(Payments.DisposableProcess = value); }

    public int LastPackageOrder { get => Payments.LastPackageOrder; set => Mark(Payments.LastPackageOrder = value); }

    /// <summary>The package on offer.</summary>
    public bool IsPackageBought { get => Payments.IsPackageBought; set => Mark(Payments.IsPackageBought = value); }

    public DateTime LastPackagePopTime => TimeUtil.DateTimeFromEpochWithSeconds(Payments.LastPackagePopTime);

    private PaymentModule Payments => Document.PaymentModule;

    private PurchaseJournal Journal => journal ?? throw NoPlayer();

    private PaymentRecord Paid => paid ?? throw NoPlayer();

    private DiamondCard Card => diamondCard ?? throw NoPlayer();

    private Subscription Subscribed => subscription ?? throw NoPlayer();

    /// <summary>Keeps the order under its id.</summary>
    public void SetIAPData(IAPData data) => Journal.Set(data);

    public IAPData? GetIAPData(string? orderID) => Journal.Get(orderID);

    /// <summary>The order if it is for that product, else the product's newest one.</summary>
    public IAPData? GetIAPData(string? orderID, string productId) => Journal.Get(orderID, productId);

    public void RemoveIAPData(string? orderID) => Journal.Remove(orderID);

    public void SetIAPState(string? orderID, IAPState state) => Journal.SetState(orderID, state);

    /// <summary><see cref="IAPState.End"/> for an order that isn't kept.</summary>
    public IAPState GetIAPState(string? orderID) => Journal.GetState(orderID);

    /// <summary>Nothing more has to be checked for this order.</summary>
    public bool ReceiptDone(string? orderID) =>
        GetIAPState(orderID) is IAPState.VerifiedEndReward or IAPState.Failed or IAPState.Verified or IAPState.CancelPurchase or IAPState.End;

    /// <summary>The player waits for something. An order that has been checked waits for its goods.</summary>
    public bool ReceiptWaiting(string? orderID) => IsWaiting(GetIAPState(orderID));

    public void PurchaseDiamondCard() => Card.Buy();

    /// <summary>Today's diamonds of the card have been given.</summary>
    public void SetLatestDiamondCardRewardTime() => Mark(Payments.LatestDiamondCardRewardTime = TimeUtil.Timestamp);

    public void AddTotalPayAmount(int cent) => Paid.AddAmount(cent);

    public void AddTotalPayTimes(int count) => Paid.AddTimes(count);

    public void SetLatestPaidTime() => Paid.MarkNow();

    public void SetLatestPaidLoginDays() => Mark(Payments.LatestPaidLoginDays = Document.LifecycleModule.TotalLoginDays);

    public void AddStorePayTimes(string productId) => Paid.AddTimesOf(productId);

    /// <summary>The next purchase of the product counts as its first again.</summary>
    public void DeleteStorePayTimes(string productId) => Paid.ForgetTimesOf(productId);

    public bool IsFirstStorePay(string productId) => GetStorePayTimes(productId) == 0;

    public int GetStorePayTimes(string productId) => Paid.TimesOf(productId);

    public void SetLastPackagePopTime() => Mark(Payments.LastPackagePopTime = TimeUtil.Timestamp);

    private static bool IsWaiting(IAPState state) =>
        state is IAPState.BeginPurchase or IAPState.FinishPurchase or IAPState.BeginVerify or IAPState.Verified or IAPState.DelayPurchase;

    /// <summary>What the last player's run knew ends with him.</summary>
    private void InitPayments(PaymentModule payments)
    {
        journal = new PurchaseJournal(payments, UpdateDirtyFlag);
        paid = new PaymentRecord(payments, UpdateDirtyFlag);
        diamondCard = new DiamondCard(payments, UpdateDirtyFlag);
        subscription = new Subscription(payments, UpdateDirtyFlag);
    }

    /// <summary>The value has just been written.</summary>
    private void Mark<T>(T _) => UpdateDirtyFlag();
}
