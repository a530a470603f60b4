using System.Text.Json.Serialization;

namespace Server.Models.Data;

/// <summary>What the store hands out after a purchase.</summary>
public sealed class StoreReceipt
{
    public string? Store { get; set; }
    public string? TransactionID { get; set; }

    /// <summary>JSON of a <see cref="ReceiptPayload"/>.</summary>
    public string? Payload { get; set; }
}

public sealed class ReceiptPayload
{
    /// <summary>JSON of a <see cref="SignedPurchase"/>, as it was signed.</summary>
    [JsonPropertyName("json")]
    public string? Json { get; set; }

    [JsonPropertyName("signature")]
    public string? Signature { get; set; }

    [JsonPropertyName("skuDetails")]
    public string? SkuDetails { get; set; }
}

/// <summary>What the store has signed.</summary>
public sealed class SignedPurchase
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

[JsonSerializable(typeof(StoreReceipt))]
[JsonSerializable(typeof(ReceiptPayload))]
[JsonSerializable(typeof(SignedPurchase))]
public sealed partial class ReceiptJson : JsonSerializerContext;
