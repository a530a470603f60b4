using Quorvel;
using Quorvel.Purchasing;

// How a purchase goes, for the views that sell something.

/// <summary>The store answers: prices are known.</summary>
public sealed class InitializeSuccessEvent : TamberGameEvent;

public sealed class InitializeFailedEvent : TamberGameEvent;

/// <summary>The store has delivered. The goods come once the server has checked the receipt.</summary>
public sealed class PurchaseSuccessEvent(StoreProduct product) : TamberGameEvent
{
    public readonly StoreProduct PurchasedProduct = product;
}

/// <summary>Nothing was delivered.</summary>
/// <param name="reason">A <see cref="PurchaseFailureReason"/>, or one of the numbers here.</param>
public sealed class PurchaseFailedEvent(StoreProduct product, int reason, string message) : TamberGameEvent
{
    public const int Deferred = 100;
    public const int Refunded = 101;
    public const int Cancelled = 102;

    public readonly StoreProduct Product = product;
    public readonly int Reason = reason;
    public readonly string Message = message;
}

/// <summary>The goods of a purchase are there: the store shows its offers anew.</summary>
public sealed class RefreshStoreViewEvent : TamberGameEvent;

/// <summary>A package's goods are there.</summary>
public sealed class BuyPackageSuccessEvent(string productId) : TamberGameEvent
{
    public readonly string ProductId = productId;
}

public sealed class PurchaseLimitedPackSuccessEvent : TamberGameEvent;

public sealed class PurchaseDayPassCardEvent : TamberGameEvent;

public sealed class RefreshDayPassPopEvent : TamberGameEvent;
