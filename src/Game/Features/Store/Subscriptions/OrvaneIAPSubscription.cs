using System.Collections;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Response;

/// <summary>The subscription may have begun or ended: whoever shows what subscribers have looks anew.</summary>
public sealed class PurchaseSubscriptionEvent : TamberGameEvent;

/// <summary>
/// Keeps the player's rights as a subscriber. The store says what was bought, the server for how long; shortly after the end both are asked
/// again. Every period is booked once, and the very first one brings the card's own gift.
/// </summary>
public sealed class OrvaneIAPSubscription : Singleton<OrvaneIAPSubscription>
{
    private const string LogTag = "[OrvaneIAPSubscription]";
    private const string MonthCard = "VIPCard", YearCard = "YearVIPCard";

    /// <summary>The store needs a moment to renew a subscription.</summary>
    private static readonly TimeSpan AfterEnd = TimeSpan.FromSeconds(10);

    private readonly Dictionary<string, IAPSubscriptionData> _SubscriptionDatas = [];

    /// <summary>One for each product.</summary>
    private readonly Dictionary<string, Routine?> timers = [];

    /// <summary>Transactions.</summary>
    private readonly HashSet<string> checking = [];
    private bool isGiving;

    static OrvaneIAPSubscription() => SimpleSingletons.Add(static () =>
    {
        if (IsInstanceExist)
            Instance.ForgetPlayer();
    }, isOfPlayer: true);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>The store knows of no subscription.</summary>
    public static void Forget()
    {
        var had = Player.HasSubscriptionRights;
        (Player.LastSubscriptionTime, Player.ExpireSubscriptionTime) = (0, 0);
        Player.SubscriptionCardState = false;
        if (had)
            TamberEventManager.Raise(new PurchaseSubscriptionEvent());
    }

    /// <summary>Until the server has answered, the period that it named last counts.</summary>
    public void Verify(StoreProduct product)
    {
        if (!checking.Add(product.TransactionId))
            return;
        Player.SubscriptionCardState = Player.IsInCurrentSubscriptionPeriod;
        if (Player.SubscriptionCardState)
        {
            TamberEventManager.Raise(new PurchaseSubscriptionEvent());
            CountDownSubscription(product.Id, new DateTime(Player.ExpireSubscriptionTime, DateTimeKind.Utc));
        }

        var order = OrvaneIAPUtility.Instance.IAPController.FindOrder(product);
        var isAwaited = order is not null && order.OrderID == OrvaneIAPUtility.Instance.IAPController.currentOrderID;
        var (userId, transaction) = (Player.UserId, product.TransactionId);
        AnalyticsUtility.ChannelVerifyResult(order?.OrderID ?? "", product.Id, true, -1);
        AnalyticsUtility.StartServerVerify(order?.OrderID ?? "", product.Id);
        if (order is not null)
        {
            // By its transaction the order is found again, however many are begun later.
            order.Tokens[ReceiptTokens.TransactionId] = product.TransactionId;
            Player.SetIAPState(order.OrderID, IAPState.BeginVerify);
        }
        if (product.ExpiryTime == 0 || ReceiptTokens.PayloadOf(product) is not { } receipt)
        {
            LogUtil.Error("CheckMultiSubscription Error. SubscriptionInfo is Null! Receipt:" + product.TransactionId);
            End();
            if (isAwaited)
                UITipCache.Instance.AddTipsDict("TIP_IAP_PURCHASE_FAILED");
            return;
        }
        RequestManager.Instance.PurchaseVerifySubscription(product.Id, receipt, reply =>
        {
            End();
            if (!Player.IsValid() || Player.UserId != userId)
                return;
            Player.SetIAPState(order?.OrderID, IAPState.Verified);
            AnalyticsUtility.ServerVerifyResult(order?.OrderID ?? "", product.Id, true, -1);
            OrvaneIAPUtility.Instance.ResponseVerifySubscription(order?.OrderID ?? "", reply, product);
            Player.IsSubscriptionVerified = true;
            TamberEventManager.Raise(new PurchaseSubscriptionEvent());
        }, (code, message) =>
        {
            LogUtil.Warning($"{LogTag} {product.Id} was not confirmed: {code} {message}");
            AnalyticsUtility.ServerVerifyResult(order?.OrderID ?? "", product.Id, false, (int)code);
            End();
            if (!isAwaited)
                return;
            if (code is ECode.PurchaseVerifyError or ECode.HistoryReceipt)
                PurchaseRun.TellRefusal(order!.OrderID!);
            else
                // Nothing was said about the receipt: it is shown again at the next start.
                UIPopCommonWarningMin.CreateView("VERIFY_SERVER_UNAVAILABLE_CONTENT", "VERIFY_SERVER_UNAVAILABLE_TITLE", "BTN_CONFIRM", "", bSingleButton: true)?.Open();
        });

        void End()
        {
            checking.Remove(transaction);
            if (!isAwaited)
                return;
            OrvaneIAPUtility.Instance.IAPController.EndOrder();
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        }
    }

    public void DealSubscription(IAPSubscriptionData data)
    {
        LogUtil.Information($"{LogTag} {data._ShopID} Subscribed : {data._isSubscribed}, Cancelled : {data._isCancelled}");
        _SubscriptionDatas[data._productID] = data;
        if (data._ShopID is MonthCard or YearCard)
            DealVIPCard(data, data._ShopID == YearCard);
        else
            LogUtil.Error($"{LogTag} IAP {data._productID} Sheet Info is Empty");
    }

    public void DealVIPCard(IAPSubscriptionData data, bool isYearVipCard)
    {
        LogUtil.Information($"{LogTag} VIPCard Init, StartTime : {data._PurchaseDate}, ExpireTime : {data._ExpireDate}");
        var now = TimeUtil.UtcNow;
        // One that begins later was bought by a clock that was ahead. It is paid, and nobody waits for its date.
        var isRunning = data._isSubscribed && now <= data._ExpireDate;
        if (isRunning)
        {
            (Player.IsYearVipCardOn, Player.IsNormalVipCardOn) = (isYearVipCard, !isYearVipCard);
            Player.SubscriptionCardState = true;
        }
        else if (!(isYearVipCard ? Player.IsNormalVipCardOn : Player.IsYearVipCardOn))
            Player.SubscriptionCardState = false;
        TamberEventManager.Raise(new PurchaseSubscriptionEvent());
        if (!data._isSubscribed)
            return;

        var (start, end) = (data._PurchaseDate.Ticks, data._ExpireDate.Ticks);
        if (Player.LastSubscriptionTime < start)
        {
            (Player.LastSubscriptionTime, Player.ExpireSubscriptionTime) = (start, end);
            Book(data, isNewPeriod: true);
        }
        else if (Player.LastSubscriptionTime == start && Player.ExpireSubscriptionTime != end)
        {
            var isRenewed = Player.ExpireSubscriptionTime < end;
            if (!isRenewed)
                LogUtil.Error($"{LogTag} Subscription's ExpiryTime wont go back! {Player.ExpireSubscriptionTime} To {end}");
            Player.ExpireSubscriptionTime = end;
            if (isRenewed)
                Book(data, isNewPeriod: false);
        }
        if (isRunning && Player.FirstSubscriptionTime == DateTime.UnixEpoch)
            GiveFirst(data);
        CountDownSubscription(data._productID, data._ExpireDate);
    }

    /// <summary>Asks again shortly after the end. A window that was minimised meanwhile does so when it comes back.</summary>
    /// <param name="end">One that lies behind has been dealt with.</param>
    public void CountDownSubscription(string productId, DateTime end)
    {
        if (end <= TimeUtil.UtcNow)
            return;
        timers.GetValueOrDefault(productId)?.Stop();
        AnalyticsUtility.UpdateVerifySubscriptionTime((int)(end + AfterEnd - TimeUtil.UtcNow).TotalMinutes);
        timers[productId] = StartRoutine(WaitFor(end + AfterEnd));

        static IEnumerator WaitFor(DateTime time)
        {
            while (TimeUtil.UtcNow < time)
                yield return Wait.Seconds(1);
            OrvaneIAPUtility.Instance.CheckVIPProducts();
        }
    }

    private void ForgetPlayer()
    {
        foreach (var timer in timers.Values)
            timer?.Stop();
        timers.Clear();
        checking.Clear();
        _SubscriptionDatas.Clear();
        isGiving = false;
    }

    private static void Book(IAPSubscriptionData data, bool isNewPeriod) =>
        OrvaneIAPUtility.Instance.ProcessPurchaseSubscription(data._orderId, data._productID, isNewPeriod, data._Environment, data._TransactionId);

    /// <summary>What the card brings once in a player's life. The server knows the gift by its purchase: asked again it gives no second one.</summary>
    private void GiveFirst(IAPSubscriptionData data)
    {
        if (isGiving || StoreGoods.RowOf(data._productID) is not { } row)
            return;
        isGiving = true;
        var gift = row.ItemList.Zip(row.ItemCountList, static (item, count) => new ItemGroup(item, count)).ToList();
        Player.AddItems(gift, false, $"{data._ShopID}#{data._TransactionId}", (_, _, _) =>
        {
            isGiving = false;
            Player.FirstSubscriptionTime = TimeUtil.UtcNow;
            Player.AddStorePayTimes(data._ShopID);
            Player.SetIAPState(data._orderId, IAPState.VerifiedEndReward);
            Player.Save();
            foreach (var item in gift)
                AnalyticsUtility.RewardGet(data._orderId, nameof(ItemSource.res_vipcard), item.ItemId, item.ItemCount);
            if (gift.Count > 0)
                UIPopCommonReward.PopReward(gift, null, null);
            TamberEventManager.Raise(new RefreshStoreViewEvent());
            TaskManager.Instance.TriggerTask(new PurchasePackageTaskEvent(data._ShopID));
        }, () => isGiving = false, ItemSource.res_vipcard, -1);
    }
}
