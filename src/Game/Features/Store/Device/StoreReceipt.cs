using System.Text.Json.Serialization;

namespace Quorvel.Purchasing;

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

    // Of subscriptions, in Unix milliseconds.

    [JsonPropertyName("purchaseTime")]
    public long PurchaseTime { get; set; }

    [JsonPropertyName("expiryTime")]
    public long ExpiryTime { get; set; }

    [JsonPropertyName("autoRenewing")]
    public bool AutoRenewing { get; set; }
}

[JsonSerializable(typeof(List<DeviceStore.Delivery>), TypeInfoPropertyName = "ListDelivery")]
[JsonSerializable(typeof(StoreReceipt))]
[JsonSerializable(typeof(ReceiptPayload))]
[JsonSerializable(typeof(SignedPurchase))]
internal sealed partial class StoreJson : JsonSerializerContext;
