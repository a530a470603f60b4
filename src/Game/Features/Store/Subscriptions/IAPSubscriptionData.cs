/// <summary>A subscription as the store tells it and the server has confirmed it. Times are UTC.</summary>
/// <param name="_orderId">The order of the player's journal; empty when it was lost.</param>
/// <param name="_isCancelled">It isn't renewed, and runs until its end.</param>
public sealed record IAPSubscriptionData(string _orderId, string _productID, string _ShopID, string _TransactionId, bool _isSubscribed, bool _isCancelled,
    DateTime _PurchaseDate, DateTime _ExpireDate, string _Environment, string _receipt, TimeSpan _RemainingTime, Quorvel.Purchasing.StoreProduct _Product);
