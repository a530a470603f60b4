/// <summary>A subscription as the store tells it and the server has confirmed it. Times are UTC.</summary>
/// <param name="OrderId">The order of the player's journal; empty when it was lost.</param>
/// <param name="IsCancelled">It isn't renewed, and runs until its end.</param>
public sealed record IAPSubscriptionData(string OrderId, string ProductID, string ShopID, string TransactionId, bool IsSubscribed, bool IsCancelled,
    DateTime PurchaseDate, DateTime ExpireDate, string Environment);
