namespace Quorvel.Purchasing;

/// <summary>As the tables number them.</summary>
public enum ProductType
{
    Consumable,
    NonConsumable,
    Subscription,
}

public enum PurchaseState
{
    Purchased,
    Cancelled,
    Refunded,

    /// <summary>Somebody else has to agree first.</summary>
    Deferred,
}

public enum PurchaseFailureReason
{
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
}

/// <summary>One thing that the store sells, with the receipt of its latest purchase.</summary>
/// <param name="dollars">Its price in the tables.</param>
public sealed class StoreProduct(string id, ProductType type, decimal dollars, StoreCurrency currency)
{
    public string Id => id;

    public ProductType Type => type;

    public decimal LocalizedPrice { get; } = currency.Convert(dollars);

    /// <summary>As the player reads it.</summary>
    public string LocalizedPriceString => currency.Write(LocalizedPrice);

    public PurchaseState State { get; internal set; }

    /// <summary>JSON: the store's name, the transaction and the signed payload.</summary>
    public string? Receipt { get; internal set; }

    public string TransactionId { get; internal set; } = "";

    /// <summary>The player who paid; 0 if the store was never told.</summary>
    public int Buyer { get; internal set; }

    /// <summary>When the subscription on the receipt ends, in Unix milliseconds; 0 without one.</summary>
    public long ExpiryTime { get; internal set; }

    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);
}
