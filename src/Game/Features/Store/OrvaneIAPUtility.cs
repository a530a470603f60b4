using System.Collections;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Response;

/// <summary>
/// The one way to the store's payments. Goods are never given on the store's word alone: each purchase is in the player's journal before the
/// store may forget it, and the server checks its receipt.
/// </summary>
public sealed class OrvaneIAPUtility : SimpleSingleton<OrvaneIAPUtility>
{
    /// <summary>The currency in which payments are reported, whatever the store takes.</summary>
    internal const string Currency = "USD";

    internal const double CentsPerDollar = 100;

    private readonly Dictionary<string, PurchaseRun> runs = [];

    public OrvaneIAPController IAPController { get; private set; } = null!;

    /// <summary>The store answers: there are prices.</summary>
    public bool isSuccessInited => IAPController.IsInitialized;

    /// <summary>Of the latest purchase begun here. What the store delivers later is reported with it, too.</summary>
    public PayOrigin PayOrigin { get; private set; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Whether payments go over a page of the web. They never do.</summary>
    public static bool IsWCAllowed { get; private set; }

    /// <summary>Whatever is asked for, payments over the web stay off.</summary>
    public static void SetWCAllowed(bool allowed) => IsWCAllowed = false;

    /// <summary>Asks a store that didn't answer once more.</summary>
    public void RetryInitPurchase() => IAPController.InitializePurchase();

    /// <summary>Looks up anew which subscriptions run: a period has ended, or another player has logged in.</summary>
    public void CheckVIPProducts()
    {
        if (!isSuccessInited || !Player.IsValid())
            return;
        // What the server said last no longer counts, and until it has answered nothing is taken from the player for good.
        (Player.IsYearVipCardOn, Player.IsNormalVipCardOn, Player.IsSubscriptionVerified) = (false, false, false);
        IAPController.CheckVIPProducts();
    }

    /// <summary>How it ends is told by the events of <see cref="PurchaseSuccessEvent"/> and its neighbours. The screen is locked until then.</summary>
    /// <param name="extra">Travels with the purchase and comes back when it is complete.</param>
    public void ProcessShopPackPayment(string productIdChannel, PayOrigin origin, Dictionary<string, string>? extra = null)
    {
        RetryInitPurchase();
        PayOrigin = origin;
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        IAPController.PurchaseIAP(productIdChannel, extra);
    }

    public void ProcessShopPackPayment(EntityStoreInfo.Data? row, PayOrigin origin, Dictionary<string, string>? extra = null) =>
        ProcessShopPackPayment(row?.ProductIdChannel ?? "", origin, extra);

    public void ProcessShopPackPayment(EntityPackage.Data? row, PayOrigin origin, Dictionary<string, string>? extra = null) =>
        ProcessShopPackPayment(row is null ? "" : DataEntityManager.Instance.GetChannelProductID(row), origin, extra);

    /// <summary>Empty for what the store doesn't sell.</summary>
    public (string Text, decimal Price) GetLocalizedPrice(string productIdChannel) =>
        IAPController.GetProductById(productIdChannel) is { } product ? (product.LocalizedPriceString, product.LocalizedPrice) : ("", 0);

    public (string Text, decimal Price) GetLocalizedPrice(EntityStoreInfo.Data row) => GetLocalizedPrice(row.ProductIdChannel);

    public (string Text, decimal Price) GetLocalizedPrice(EntityPackage.Data row) => GetLocalizedPrice(DataEntityManager.Instance.GetChannelProductID(row));

    /// <summary>The player is paying, or goods are on their way.</summary>
    public bool IsDealingIAPs => IAPController.currentOrderID.Length > 0 || runs.Count > 0;

    /// <summary>An order's receipt is being checked, or its goods are on their way.</summary>
    public bool IsRunning(string orderId) => runs.ContainsKey(orderId);

    /// <summary>Has the server check an order of the journal, then gives the goods. One that is under way already goes on as it is.</summary>
    /// <param name="isReissue">The player doesn't wait for it: a mail tells of the goods.</param>
    public void Verify(IAPData order, bool isReissue)
    {
        var run = new PurchaseRun(order, isReissue, () => runs.Remove(order.OrderID!));
        if (runs.TryAdd(order.OrderID!, run))
            run.Begin();
    }

    /// <summary>As <see cref="Verify"/>, to its end.</summary>
    public IEnumerator crVerify(IAPData order, bool isReissue)
    {
        Verify(order, isReissue);
        while (IsRunning(order.OrderID!))
            yield return Wait.NextFrame;
    }

    public void VerifySubscription(StoreProduct product) => OrvaneIAPSubscription.Instance.Verify(product);

    /// <summary>The server has confirmed a subscription.</summary>
    /// <param name="orderId">Empty when the journal has lost it.</param>
    public void ResponseVerifySubscription(string orderId, RpPurchaseSubscriptionModel reply, StoreProduct product) =>
        OrvaneIAPSubscription.Instance.DealSubscription(new(
            orderId, product.Id, StoreGoods.RowOf(product.Id)?.ProductId ?? "", product.TransactionId,
            _isSubscribed: product.ExpiryTime > TimeUtil.MilliTimestamp, _isCancelled: !reply.AutoRenewing,
            TimeUtil.DateTimeFromEpoch(reply.StartTimeMillis), TimeUtil.DateTimeFromEpoch(reply.ExpiryTimeMillis),
            reply.Environment ?? "", product.Receipt ?? "", TimeSpan.FromMilliseconds(product.ExpiryTime - TimeUtil.MilliTimestamp), product));

    /// <summary>
    /// Books the payment for a period of a subscription. Payment and period are saved together: whatever stops the game, both are there or none.
    /// </summary>
    /// <param name="bFirst">Else an older one was renewed.</param>
    public void ProcessPurchaseSubscription(string orderId, string productId, bool bFirst, string environment, string transactionId)
    {
        var row = StoreGoods.RowOf(productId);
        var cents = row?.PriceUSD ?? 0;
        AnalyticsUtility.PayRechargeSubscription(orderId, productId, PayOrigin.ToString(), Player.TotalPayTimes == 1, cents / CentsPerDollar, bFirst, environment);
        AnalyticsUtility.AdjustPurchase(cents / CentsPerDollar, Currency, environment, transactionId);
        Player.AddStorePayTimes(row?.ProductId ?? "");
        Player.SetLatestPaidLoginDays();
        Player.AddTotalPayAmount(cents);
        Player.AddTotalPayTimes(1);
        Player.SetLatestPaidTime();
        TamberEventManager.Raise(new OnPlayerGroupingChangeEvent());
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        Player.Save();
    }

    public override void Destroy()
    {
        TamberEventManager.RemoveListener<PurchaseSuccessEvent>(OnPurchaseSuccessEvent);
        TamberEventManager.RemoveListener<PurchaseFailedEvent>(OnPurchaseFailedEvent);
        base.Destroy();
    }

    protected override void Init()
    {
        TamberEventManager.AddListener<PurchaseSuccessEvent>(OnPurchaseSuccessEvent);
        TamberEventManager.AddListener<PurchaseFailedEvent>(OnPurchaseFailedEvent);
        // Hears of each payment from here on.
        PlayerGroupingManager.Instance.Touch();
        IAPController = new OrvaneIAPController(StoreGoods.All());
    }

    private void OnPurchaseSuccessEvent(PurchaseSuccessEvent purchase)
    {
        var product = purchase.PurchasedProduct;
        var order = IAPController.FindOrder(product);
        AnalyticsUtility.ChannelVerifyResult(order?.OrderID ?? "", product.Id, true, -1);
        Log.Info("[OrvaneIAPUtility] Receipt is " + product.TransactionId);
        // The journal may have been lost, or the order begun on another device. What was paid for is owed all the same.
        order ??= IAPController.NewOrder(product.Id, null);
        if (!ReceiptTokens.Write(order.Tokens, product, IAPController.GetStoreItem(product.Id)?.Price ?? 0))
            Log.Error($"[OrvaneIAPUtility] The receipt of {order.OrderID} can't be read.");
        order.Status = IAPState.FinishPurchase;
        Player.SetIAPData(order);
        Verify(order, isReissue: order.OrderID != IAPController.currentOrderID);
    }

    private void OnPurchaseFailedEvent(PurchaseFailedEvent failure)
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        var order = Player.GetIAPData(IAPController.currentOrderID, failure.Product.Id);
        AnalyticsUtility.ChannelVerifyResult(order?.OrderID ?? "", failure.Product.Id, false, failure.Reason, failure.Message);
        UITipCache.Instance.AddTipsDict(failure.Reason switch
        {
            (int)PurchaseFailureReason.UserCancelled => "TIP_IAP_PURCHASE_USER_CANCELED",
            PurchaseFailedEvent.Deferred => "TIP_IAP_PURCHASE_DEFERRED",
            _ => "TIP_IAP_PURCHASE_FAILED",
        });
        // An order that waits for approval may still be delivered.
        if (failure.Reason != PurchaseFailedEvent.Deferred && order is { Status: IAPState.BeginPurchase })
            Player.RemoveIAPData(order.OrderID);
        IAPController.EndOrder();
    }
}
