using System.Collections;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>Stands between the game and the store of the device, and settles the orders that an earlier run has left open.</summary>
public sealed class OrvaneIAPController : IStoreListener
{
    private enum RestoreStatus
    {
        None,

        /// <summary>The store delivers again.</summary>
        Start,

        /// <summary>What the store has delivered is being settled.</summary>
        Restore,
        Finish,
    }

    private readonly List<StoreItem> items;
    private readonly DeviceStore store;
    private bool _isInitializing;
    private RestoreStatus _restoreStatus;

    /// <summary>How much the store has delivered again.</summary>
    private int restored;

    public OrvaneIAPController(List<StoreItem> items)
    {
        this.items = items;
        store = new DeviceStore(this);
        InitializePurchase();
    }

    public bool IsInitialized { get; private set; }

    public IEnumerable<StoreProduct> StoreProducts => store.Products;

    /// <summary>Of the purchase that the player is making; empty for none.</summary>
    public string currentOrderID { get; private set; } = "";

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Whoever waits for a store shall know whether one will come.</summary>
    private static string NotOpen => GameServerAddress.IsShared ? "TIP_IAP_NO_STORE" : "TIP_IAP_MODULE_NOT_INITIALIZED";

    /// <summary>Nothing happens once the store has answered.</summary>
    public void InitializePurchase()
    {
        if (_isInitializing || IsInitialized)
            return;
        _isInitializing = true;
        var currency = new StoreCurrency(Platform.Current.Country);
        store.Initialize(items.Select(item => new StoreProduct(item.PurchaseIdChannel, item.Type, Math.Round((decimal)item.Price, 2), currency)));
    }

    /// <summary>Null for what the store doesn't sell, and before it has answered.</summary>
    public StoreProduct? GetProductById(string id) => IsInitialized ? store.Find(id) : null;

    public StoreItem? GetStoreItem(string id) => items.Find(item => item.PurchaseIdChannel == id);

    public void PurchaseIAP(string productId, Dictionary<string, string>? extra)
    {
        if (!IsInitialized)
        {
            Log.Warning("[OrvaneIAPController] Controller is empty!");
            Refuse(NotOpen);
            return;
        }
        var order = NewOrder(productId, extra);
        AnalyticsUtility.StartChannelVerify(order.OrderID!, productId);
        if (store.Find(productId) is not { } product)
        {
            Log.Warning($"[OrvaneIAPController] iap product is null: {productId}");
            Refuse("TIP_IAP_PURCHASE_FAILED");
            return;
        }
        currentOrderID = order.OrderID!;
        Log.Info($"[OrvaneIAPController] Purchase Start IAP {productId}\n ReceiptId :{currentOrderID}");
        Player.SetIAPData(order);
        // What the order is for must be known however soon after the payment the program ends.
        Player.SaveLocal();
        store.Buy(product, Player.UserId);
    }

    /// <summary>Not in the journal yet.</summary>
    public IAPData NewOrder(string productId, Dictionary<string, string>? extra)
    {
        var now = TimeUtil.Now.Ticks;
        while (Player.GetIAPData(OrderId(now)) is not null)
            now++;
        return CreateModels.CreateIAPData(OrderId(now), productId, IAPState.BeginPurchase, now, extra is null ? null : new(extra));
    }

    /// <summary>The order that a delivery belongs to. One that has a receipt already keeps it: it is owed as well.</summary>
    public IAPData? FindOrder(StoreProduct product)
    {
        var orders = Player.VerifyIAPDic.Values.Where(order => order.ProductId == product.Id).ToList();
        return orders.Find(order => TransactionOf(order) == product.TransactionId)
            ?? orders.Where(static order => order.Status == IAPState.BeginPurchase).MaxBy(order => (order.OrderID == currentOrderID, order.UpdateTime));
    }

    /// <summary>Has the server check each subscription that the store knows of. Without one the player has none.</summary>
    public void FindAndCheckSubscriptions()
    {
        if (!IsInitialized || !Player.IsValid())
            return;
        (Player.IsYearVipCardOn, Player.IsNormalVipCardOn) = (false, false);
        var running = StoreProducts.Where(static product => product is { Type: ProductType.Subscription, HasReceipt: true }
            && CheckIfProductIsAvailableForSubscriptionManager(product.Receipt)).ToList();
        foreach (var product in running)
        {
            Log.Info("[OrvaneIAPController] Subscription Found - product.definition.id:" + product.Id);
            PurchaseSubscriptionSuccess(product);
        }
        if (running.Count == 0)
            OrvaneIAPSubscription.Forget();
    }

    /// <summary>The receipt says enough to be checked.</summary>
    public static bool CheckIfProductIsAvailableForSubscriptionManager(string? receipt) => ReceiptTokens.IsOfSubscription(receipt);

    public static void PurchaseSubscriptionSuccess(StoreProduct product) => OrvaneIAPUtility.Instance.VerifySubscription(product);

    /// <summary>Asks the store once more which subscriptions run.</summary>
    public void CheckVIPProducts()
    {
        if (IsInitialized)
            store.Refresh(FindAndCheckSubscriptions, reason =>
            {
                Log.Warning("[OrvaneIAPController] FetchAdditionalProducts Fail:" + reason);
                // The server knows, too, whether what the store said last has ended.
                FindAndCheckSubscriptions();
            });
    }

    /// <summary>The goods are there. The journal keeps the order only as long as the store may deliver it again.</summary>
    public void Settle(IAPData order)
    {
        // A store that couldn't open yet may remember anything.
        if (!IsInitialized || store.Remembers(TransactionOf(order)))
            Player.SetIAPState(order.OrderID, IAPState.VerifiedEndReward);
        else
            Player.RemoveIAPData(order.OrderID);
    }

    /// <summary>The player waits for no purchase any more.</summary>
    public void EndOrder() => currentOrderID = "";

    /// <summary>Settles what an earlier run has left open.</summary>
    public IEnumerator CrCheckIAPDic() => CrRuntimeCheckIAPDict(isReissue: true, static _ => { });

    /// <summary>Has the store deliver again what the game hasn't taken over.</summary>
    public void RestorePurchases()
    {
        (_restoreStatus, restored) = (RestoreStatus.Start, 0);
        store.Restore((_, _) => _restoreStatus = RestoreStatus.Restore);
    }

    /// <summary>As the player asks for it.</summary>
    public IEnumerator CrRestoreProcess()
    {
        if (!IsInitialized)
            UITipCache.Instance.AddTipsDict(NotOpen);
        if (_restoreStatus == RestoreStatus.Start || !IsInitialized)
            yield break;
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        RestorePurchases();
        while (_restoreStatus == RestoreStatus.Start)
            yield return Wait.NextFrame;
        yield return CrRuntimeCheckIAPDict(isReissue: false, count =>
        {
            if (count + restored == 0)
                UITipCache.Instance.AddTipsDict("TIP_IAP_NOTHING_TO_BE_RESTORED");
        });
        _restoreStatus = RestoreStatus.Finish;
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
    }

    /// <summary>Each order comes to an end before the next begins.</summary>
    /// <param name="isReissue">The player doesn't wait for the goods.</param>
    /// <param name="settled">Gets how many orders were open.</param>
    public IEnumerator CrRuntimeCheckIAPDict(bool isReissue, Action<int> settled)
    {
        RemoveSettled();
        var open = Consumables().FindAll(static order => order.NeedVerify());
        foreach (var order in open)
        {
            Log.Info($"[OrvaneIAPController] I am dealing with one unfinished IAP : {order.OrderID}, Status: {order.Status}");
            // An order that is under way may be asking the player something: the lock would cover the question.
            if (!OrvaneIAPUtility.Instance.IsRunning(order.OrderID!))
                TamberEventManager.Raise(FullScreenLock.LockEvent);
            yield return OrvaneIAPUtility.Instance.crVerify(order, isReissue);
            // The server hasn't answered, and it won't for the other orders either.
            if (order.Status == IAPState.BeginVerify)
                break;
        }
        if (open.Count > 0)
            Player.Save();
        settled(open.Count);
    }

    void IStoreListener.OnInitialized()
    {
        _isInitializing = false;
        IsInitialized = true;
        Log.Info("[OrvaneIAPController] Orvane IAP initialized");
        FindAndCheckSubscriptions();
        TamberEventManager.Raise(new InitializeSuccessEvent());
    }

    void IStoreListener.OnInitializeFailed(string message)
    {
        _isInitializing = false;
        Log.Warning($"[OrvaneIAPController] Orvane IAP failed. {message}");
        TamberEventManager.Raise(new InitializeFailedEvent());
    }

    bool IStoreListener.ProcessPurchase(StoreProduct product)
    {
        // The purchase is delivered again when its buyer logs in. A subscription belongs to the device.
        if (!Player.IsValid() || (product.Type != ProductType.Subscription && product.Buyer != 0 && product.Buyer != Player.UserId))
            return false;
        Log.Info("[OrvaneIAPController] Purchase Finished " + product.Id);
        restored++;
        switch (product.State)
        {
            case PurchaseState.Deferred:
                TamberEventManager.Raise(new PurchaseFailedEvent(product, PurchaseFailedEvent.Deferred, "Purchase Deferred"));
                AnalyticsUtility.DeferredPayment(product.Id, product.TransactionId);
                var address = DataEntityManager.Instance.USER_FEEDBACK_EMAIL ?? "";
                RequestManager.Instance.SendFeedback(product.Receipt ?? "No Receipt", address, [], FeedbackType.Default, null, null);
                return false;
            case PurchaseState.Cancelled:
                TamberEventManager.Raise(new PurchaseFailedEvent(product, PurchaseFailedEvent.Cancelled, "Purchase cancelled"));
                return true;
            case PurchaseState.Refunded:
                TamberEventManager.Raise(new PurchaseFailedEvent(product, PurchaseFailedEvent.Refunded, "Purchase refunded"));
                return true;
        }
        if (product.Type == ProductType.Subscription && CheckIfProductIsAvailableForSubscriptionManager(product.Receipt))
        {
            // The store keeps a subscription as long as it runs: whatever stops the check, the next start begins it again.
            PurchaseSubscriptionSuccess(product);
            return true;
        }
        // Else the goods came before the store could forget the purchase.
        if (FindOrder(product)?.Status != IAPState.VerifiedEndReward)
        {
            TamberEventManager.Raise(new PurchaseSuccessEvent(product));
            EndOrder();
            // The store forgets the purchase now. From here on only the journal knows of it.
            Player.SaveLocal();
            if (LocalStorage.Flush())
                return true;
        }
        Player.StartRoutine(CrForgetOnceSaved(product.TransactionId));
        return false;
    }

    void IStoreListener.OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason, string message)
    {
        Log.Warning($"[OrvaneIAPController] Purchase Failed IAP {reason}/{message}/{product.Id}");
        TamberEventManager.Raise(new PurchaseFailedEvent(product, (int)reason, message));
    }

    /// <summary>For a disk that takes its time. If the program ends before, the store delivers again.</summary>
    private IEnumerator CrForgetOnceSaved(string? transactionId)
    {
        while (!LocalStorage.IsSaved)
            yield return Wait.NextFrame;
        store.Forget(transactionId);
        RemoveSettled();
    }

    /// <summary>Orders whose goods are there, as far as the store has forgotten them.</summary>
    private void RemoveSettled()
    {
        if (IsInitialized && Player.IsValid())
            foreach (var order in Consumables().Where(static order => order.Status == IAPState.VerifiedEndReward))
                Settle(order);
    }

    private List<IAPData> Consumables() => Player.VerifyIAPDic.Values.Where(order => GetStoreItem(order.ProductId ?? "")?.Type == ProductType.Consumable).ToList();

    private static string? TransactionOf(IAPData order) => order.Tokens?.GetValueOrDefault(ReceiptTokens.TransactionId);

    private static string OrderId(long ticks) => $"{DeviceUtil.DeviceId}_{ticks}";

    private static void Refuse(string tip)
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        UITipCache.Instance.AddTipsDict(tip);
    }
}
