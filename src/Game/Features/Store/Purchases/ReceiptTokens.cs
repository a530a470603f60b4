using System.Globalization;
using System.Text.Json;
using Quorvel.Purchasing;

/// <summary>The parts of a store's receipt, as an order of the journal keeps them.</summary>
internal static class ReceiptTokens
{
    public const string TransactionId = "transactionId";
    public const string Price = "price";

    private const string Signature = "signature";
    private const string OriginalJson = "originalJson";
    private const string OriginalReceipt = "originalReceipt";

    private const int CentsPerDollar = 100;

    /// <param name="price">Dollars.</param>
    /// <returns>False for a receipt that can't be read. What it says is kept for whoever looks into it.</returns>
    public static bool Write(Dictionary<string, string> tokens, StoreProduct product, float price)
    {
        tokens["fullReceipt"] = product.Receipt ?? "";
        tokens[TransactionId] = product.TransactionId;
        tokens[Price] = price.ToString(CultureInfo.InvariantCulture);
        if (Parse(product.Receipt, ReceiptJson.Default.StoreReceipt)?.Payload is not { } text
            || Parse(text, ReceiptJson.Default.ReceiptPayload) is not { Json: { } json } payload)
            return false;
        tokens[Signature] = payload.Signature ?? "";
        tokens[OriginalJson] = json;
        tokens["skuDetails"] = payload.SkuDetails ?? "";
        tokens[OriginalReceipt] = text;
        return true;
    }

    /// <summary>What the server wants to see. Null when the order has no readable receipt.</summary>
    public static (string Receipt, string Signature, string PurchaseToken, int Cents)? Read(IReadOnlyDictionary<string, string> tokens) =>
        tokens.TryGetValue(OriginalReceipt, out var receipt) && tokens.TryGetValue(OriginalJson, out var json)
        && Parse(json, ReceiptJson.Default.SignedPurchase)?.PurchaseToken is { } token
            ? (receipt, tokens.GetValueOrDefault(Signature, ""), token, CentsOf(tokens.GetValueOrDefault(Price)))
            : null;

    /// <summary>What the server wants to see of a subscription: the signed part.</summary>
    public static string? PayloadOf(StoreProduct product) => Parse(product.Receipt, ReceiptJson.Default.StoreReceipt)?.Payload;

    /// <summary>The receipt says enough to be checked.</summary>
    public static bool IsOfSubscription(string? text)
    {
        if (Parse(text, ReceiptJson.Default.StoreReceipt) is not { Store: { } store, Payload: { } payload })
        {
            Log.Error("[ReceiptTokens] The product receipt does not contain enough information, no 'Store' or 'Payload'");
            return false;
        }
        if (store is "AppleAppStore" or "MacAppStore")
            return true;
        if (store != "GooglePlay")
            return false;
        if (Parse(payload, ReceiptJson.Default.ReceiptPayload)?.Json is not null)
            return true;
        Log.Error("[ReceiptTokens] The product receipt does not contain enough information, no 'json' in 'Payload'(GP)");
        return false;
    }

    private static int CentsOf(string? price) =>
        decimal.TryParse(price, NumberStyles.Float, CultureInfo.InvariantCulture, out var dollars) ? (int)Math.Round(dollars * CentsPerDollar) : 0;

    private static T? Parse<T>(string? text, System.Text.Json.Serialization.Metadata.JsonTypeInfo<T> type) where T : class
    {
        try { return string.IsNullOrEmpty(text) ? null : JsonSerializer.Deserialize(text, type); }
        catch (JsonException) { return null; }
    }
}
