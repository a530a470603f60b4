using System.Text.Json;
using System.Text.Json.Serialization;
using Quorvel.CoreUtil;

namespace Quorvel.Purchasing;

/// <summary>Hears of everything that the store does. Main thread, never inside a call to the store.</summary>
public interface IStoreListener
{
    void OnInitialized();

    void OnInitializeFailed(string message);

    /// <returns>Whether the purchase is in the game's own hands now. If not, the store delivers it again at the next start.</returns>
    bool ProcessPurchase(StoreProduct product);

    void OnPurchaseFailed(StoreProduct product, PurchaseFailureReason reason, string message);
}

/// <summary>
/// Stands in for the store of a phone and answers as one would, except that nobody ever pays. What the game hasn't taken over yet is kept on
/// the disk and delivered again; a subscription stays with its product as long as it runs.
/// </summary>
public sealed class DeviceStore(IStoreListener listener)
{
    private readonly Dictionary<string, StoreProduct> products = [];
    private List<Delivery> purchases = [];

    static DeviceStore() => SimpleSingletons.Add(static () => (SubscriptionPeriod, RenewsSubscriptions) = (TimeSpan.FromDays(30), false));

    public static TimeSpan SubscriptionPeriod { get; set; } = TimeSpan.FromDays(30);

    /// <summary>Else they end by themselves: nobody who only practises wants to cancel one.</summary>
    public static bool RenewsSubscriptions { get; set; }

    /// <summary>Signs a purchase so that the game server knows it. Without it there is no store.</summary>
    public static Func<string, Task<string>>? Sign { get; set; }

    private static string FilePath => Path.Combine(Storage.PersistentFolder, "store_purchases.json");

    public void Initialize(IEnumerable<StoreProduct> catalogue) => MainThread.Post(() =>
    {
        if (Sign is null)
        {
            listener.OnInitializeFailed("There is no store on this device.");
            return;
        }
        foreach (var product in catalogue)
            products.TryAdd(product.Id, product);
        try
        {
            purchases = Load();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // Paid purchases stand in this file, and the next try may read it.
            listener.OnInitializeFailed(fault.Message);
            return;
        }
        // By now whoever was asked has agreed.
        foreach (var delivery in purchases)
            delivery.IsDeferred = false;
        _ = List(() =>
        {
            listener.OnInitialized();
            DeliverAll();
        }, listener.OnInitializeFailed);
    });

    public IEnumerable<StoreProduct> Products => products.Values;

    public StoreProduct? Find(string id) => products.GetValueOrDefault(id);

    /// <summary>Asks the player. The listener hears how it ended.</summary>
    /// <param name="buyer">Comes back with the delivery, however late that is.</param>
    public void Buy(StoreProduct product, int buyer) => UIPopDeviceStore.Ask(product, answer => MainThread.Post(() =>
    {
        switch (answer)
        {
            case StoreAnswer.Pay:
                _ = Sell(product, buyer, isDeferred: false);
                break;
            case StoreAnswer.AskLater:
                _ = Sell(product, buyer, isDeferred: true);
                break;
            case StoreAnswer.Decline:
                listener.OnPurchaseFailed(product, PurchaseFailureReason.PaymentDeclined, "The payment was declined.");
                break;
            default:
                listener.OnPurchaseFailed(product, PurchaseFailureReason.UserCancelled, "The player cancelled.");
                break;
        }
    }));

    /// <summary>Delivers again what the game hasn't taken over, and each subscription that runs.</summary>
    public void Restore(Action<bool, string> callback) => MainThread.Post(() =>
    {
        DeliverAll();
        foreach (var running in products.Values.Where(static product => product.Type == ProductType.Subscription && product.HasReceipt).ToArray())
            listener.ProcessPurchase(running);
        callback(true, "");
    });

    /// <summary>It will be delivered again.</summary>
    public bool Remembers(string? transactionId) => purchases.Exists(purchase => purchase.TransactionId == transactionId);

    /// <summary>A disk that refuses this would deliver the purchase again: then it is still remembered here, too.</summary>
    public void Forget(string? transactionId)
    {
        var known = purchases;
        purchases = purchases.FindAll(purchase => purchase.TransactionId != transactionId);
        if (!TrySave())
            purchases = known;
    }

    /// <summary>Looks up anew which subscriptions run, and delivers again what the game hasn't taken over. One of the callbacks comes, in a later frame.</summary>
    public void Refresh(Action onSuccess, Action<string> onFailed) => MainThread.Post(() =>
    {
        DeliverAll();
        _ = List(onSuccess, onFailed);
    });

    private async Task List(Action onSuccess, Action<string> onFailed)
    {
        try
        {
            await ListSubscriptions();
        }
        catch (Exception fault)
        {
            onFailed(fault.Message);
            return;
        }
        onSuccess();
    }

    /// <summary>
    /// A product has a receipt as long as its subscription runs. The store remembers ended subscriptions, too: only this device's clock says that
    /// they are over.
    /// </summary>
    private async Task ListSubscriptions()
    {
        foreach (var product in products.Values.Where(static product => product.Type == ProductType.Subscription).ToArray())
        {
            var latest = purchases.Where(purchase => purchase.ProductId == product.Id && !purchase.IsDeferred).MaxBy(static purchase => purchase.ExpiryTime);
            if (latest is not null && latest.ExpiryTime <= TimeUtil.MilliTimestamp && RenewsSubscriptions)
                await Renew(latest);
            if (latest?.ExpiryTime > TimeUtil.MilliTimestamp)
                Hand(product, latest);
            else
                (product.Receipt, product.ExpiryTime) = (null, 0);
        }
    }

    private async Task Renew(Delivery subscription)
    {
        var purchase = JsonSerializer.Deserialize(subscription.Purchase, ReceiptJson.Default.SignedPurchase)!;
        while (purchase.ExpiryTime <= TimeUtil.MilliTimestamp)
            purchase.ExpiryTime += (long)SubscriptionPeriod.TotalMilliseconds;
        var text = JsonSerializer.Serialize(purchase, ReceiptJson.Default.SignedPurchase);
        (subscription.Signature, subscription.Purchase, subscription.ExpiryTime) = (await Sign!(text), text, purchase.ExpiryTime);
        Save();
    }

    private async Task Sell(StoreProduct product, int buyer, bool isDeferred)
    {
        Delivery delivery;
        try
        {
            var purchase = new SignedPurchase { ProductId = product.Id, PurchaseToken = Guid.NewGuid().ToString("N") };
            if (product.Type == ProductType.Subscription)
            {
                purchase.PurchaseTime = TimeUtil.MilliTimestamp;
                purchase.ExpiryTime = purchase.PurchaseTime + (long)SubscriptionPeriod.TotalMilliseconds;
                purchase.AutoRenewing = RenewsSubscriptions;
            }
            var text = JsonSerializer.Serialize(purchase, ReceiptJson.Default.SignedPurchase);
            delivery = new Delivery
            {
                ProductId = product.Id,
                Buyer = buyer,
                TransactionId = purchase.PurchaseToken,
                Purchase = text,
                Signature = await Sign!(text),
                IsDeferred = isDeferred,
                ExpiryTime = purchase.ExpiryTime,
            };
            purchases.Add(delivery);
            try
            {
                Save();
            }
            catch
            {
                // The player hears that it failed, and may buy it again.
                purchases.Remove(delivery);
                throw;
            }
        }
        catch (Exception fault)
        {
            Log.Warning($"[DeviceStore] {fault.Message}");
            listener.OnPurchaseFailed(product, PurchaseFailureReason.Unknown, fault.Message);
            return;
        }
        Deliver(delivery);
    }

    private void DeliverAll()
    {
        foreach (var delivery in purchases.Where(static delivery => delivery is { IsDeferred: false, IsTaken: false }).ToArray())
            Deliver(delivery);
    }

    private void Deliver(Delivery delivery)
    {
        if (Find(delivery.ProductId) is not { } product)
            return;
        Hand(product, delivery);
        if (!listener.ProcessPurchase(product))
            return;
        if (product.Type != ProductType.Subscription)
        {
            Forget(delivery.TransactionId);
            return;
        }
        delivery.IsTaken = true;
        TrySave();
    }

    private static void Hand(StoreProduct product, Delivery delivery)
    {
        var payload = JsonSerializer.Serialize(
            new() { Json = delivery.Purchase, Signature = delivery.Signature, SkuDetails = product.Id }, ReceiptJson.Default.ReceiptPayload);
        (product.TransactionId, product.Buyer) = (delivery.TransactionId, delivery.Buyer);
        product.Receipt = JsonSerializer.Serialize(
            new() { Store = "GooglePlay", TransactionID = delivery.TransactionId, Payload = payload }, ReceiptJson.Default.StoreReceipt);
        product.State = delivery.IsDeferred ? PurchaseState.Deferred : PurchaseState.Purchased;
        product.ExpiryTime = delivery.ExpiryTime;
    }

    private static List<Delivery> Load()
    {
        try
        {
            return File.Exists(FilePath) ? JsonSerializer.Deserialize(File.ReadAllBytes(FilePath), StoreJson.Default.ListDelivery) ?? [] : [];
        }
        catch (JsonException fault)
        {
            Log.Error($"[DeviceStore] The purchases can't be read: {fault.Message}");
            SafeFile.MoveAside(FilePath);
            return [];
        }
    }

    private bool TrySave()
    {
        try
        {
            Save();
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[DeviceStore] The purchases can't be saved: {fault.Message}");
            return false;
        }
    }

    private void Save() => SafeFile.Replace(FilePath, JsonSerializer.SerializeToUtf8Bytes(purchases, StoreJson.Default.ListDelivery), isPrivate: true);

    /// <summary>What was sold and still matters.</summary>
    internal sealed class Delivery
    {
        public string ProductId { get; set; } = "";
        public int Buyer { get; set; }
        public string TransactionId { get; set; } = "";
        public string Purchase { get; set; } = "";
        public string Signature { get; set; } = "";
        public bool IsDeferred { get; set; }

        /// <summary>The game keeps this purchase in its own journal.</summary>
        public bool IsTaken { get; set; }

        /// <summary>Of subscriptions, in Unix milliseconds; 0 for all others.</summary>
        public long ExpiryTime { get; set; }
    }
}

[JsonSerializable(typeof(List<DeviceStore.Delivery>), TypeInfoPropertyName = "ListDelivery")]
internal sealed partial class StoreJson : JsonSerializerContext;
