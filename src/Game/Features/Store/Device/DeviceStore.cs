using System.Text.Json;
using System.Text.Json.Serialization;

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
/// the disk and delivered again.
/// </summary>
public sealed class DeviceStore(IStoreListener listener)
{
    private readonly Dictionary<string, StoreProduct> products = [];
    private List<Delivery> undelivered = [];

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
        undelivered = Load();
        // By now whoever was asked has agreed.
        foreach (var delivery in undelivered)
            delivery.IsDeferred = false;
        listener.OnInitialized();
        DeliverAll();
    });

    public StoreProduct? Find(string id) => products.GetValueOrDefault(id);

    /// <summary>Asks the player. The listener hears how it ended.</summary>
    public void Buy(StoreProduct product) => UIPopDeviceStore.Ask(product, answer => MainThread.Post(() =>
    {
        switch (answer)
        {
            case StoreAnswer.Pay:
                _ = Sell(product, isDeferred: false);
                break;
            case StoreAnswer.AskLater:
                _ = Sell(product, isDeferred: true);
                break;
            case StoreAnswer.Decline:
                listener.OnPurchaseFailed(product, PurchaseFailureReason.PaymentDeclined, "The payment was declined.");
                break;
            default:
                listener.OnPurchaseFailed(product, PurchaseFailureReason.UserCancelled, "The player cancelled.");
                break;
        }
    }));

    /// <summary>Delivers again what the game hasn't taken over.</summary>
    public void Restore(Action<bool, string> callback) => MainThread.Post(() =>
    {
        DeliverAll();
        callback(true, "");
    });

    private async Task Sell(StoreProduct product, bool isDeferred)
    {
        Delivery delivery;
        try
        {
            var token = Guid.NewGuid().ToString("N");
            var purchase = JsonSerializer.Serialize(new() { ProductId = product.Id, PurchaseToken = token }, StoreJson.Default.SignedPurchase);
            delivery = new Delivery { ProductId = product.Id, TransactionId = token, Purchase = purchase, Signature = await Sign!(purchase), IsDeferred = isDeferred };
            undelivered.Add(delivery);
            Save();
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
        foreach (var delivery in undelivered.Where(static delivery => !delivery.IsDeferred).ToArray())
            Deliver(delivery);
    }

    private void Deliver(Delivery delivery)
    {
        if (Find(delivery.ProductId) is not { } product)
            return;
        var payload = JsonSerializer.Serialize(new() { Json = delivery.Purchase, Signature = delivery.Signature, SkuDetails = product.Id }, StoreJson.Default.ReceiptPayload);
        product.TransactionId = delivery.TransactionId;
        product.Receipt = JsonSerializer.Serialize(new() { Store = "GooglePlay", TransactionID = delivery.TransactionId, Payload = payload }, StoreJson.Default.StoreReceipt);
        product.State = delivery.IsDeferred ? PurchaseState.Deferred : PurchaseState.Purchased;
        if (!listener.ProcessPurchase(product))
            return;
        undelivered.Remove(delivery);
        Save();
    }

    private static List<Delivery> Load()
    {
        try
        {
            return File.Exists(FilePath) ? JsonSerializer.Deserialize(File.ReadAllBytes(FilePath), StoreJson.Default.ListDelivery) ?? [] : [];
        }
        catch (Exception fault) when (fault is JsonException or IOException)
        {
            Log.Error($"[DeviceStore] The purchases can't be read: {fault.Message}");
            SafeFile.MoveAside(FilePath);
            return [];
        }
    }

    private void Save() => SafeFile.Replace(FilePath, JsonSerializer.SerializeToUtf8Bytes(undelivered, StoreJson.Default.ListDelivery), isPrivate: true);

    /// <summary>A purchase that the game hasn't taken over.</summary>
    internal sealed class Delivery
    {
        public string ProductId { get; set; } = "";
        public string TransactionId { get; set; } = "";
        public string Purchase { get; set; } = "";
        public string Signature { get; set; } = "";
        public bool IsDeferred { get; set; }
    }
}

/// <summary>What the store hands out after a purchase.</summary>
internal sealed class StoreReceipt
{
    public string? Store { get; set; }
    public string? TransactionID { get; set; }

    /// <summary>JSON of a <see cref="ReceiptPayload"/>.</summary>
    public string? Payload { get; set; }
}

internal sealed class ReceiptPayload
{
    /// <summary>JSON of a <see cref="SignedPurchase"/>, as it was signed.</summary>
    [JsonPropertyName("json")]
    public string? Json { get; set; }

    [JsonPropertyName("signature")]
    public string? Signature { get; set; }

    [JsonPropertyName("skuDetails")]
    public string? SkuDetails { get; set; }
}

internal sealed class SignedPurchase
{
    [JsonPropertyName("productId")]
    public string? ProductId { get; set; }

    [JsonPropertyName("purchaseToken")]
    public string? PurchaseToken { get; set; }
}

[JsonSerializable(typeof(List<DeviceStore.Delivery>), TypeInfoPropertyName = "ListDelivery")]
[JsonSerializable(typeof(StoreReceipt))]
[JsonSerializable(typeof(ReceiptPayload))]
[JsonSerializable(typeof(SignedPurchase))]
internal sealed partial class StoreJson : JsonSerializerContext;
