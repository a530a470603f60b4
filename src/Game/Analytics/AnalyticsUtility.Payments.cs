// What players buy.
public static partial class AnalyticsUtility
{
    public static void StartChannelVerify(string orderID, string productId) { }

    public static void ChannelVerifyResult(string orderID, string productId, bool isSuccess, int reason, string message = "") { }

    public static void DeferredPayment(string productId, string transactionId) { }

    public static void StartServerVerify(string orderID, string productId) { }

    /// <param name="code">-1 when it was accepted.</param>
    public static void ServerVerifyResult(string orderID, string productId, bool isSuccess, int code) { }

    /// <param name="origin">Name of a <see cref="PayOrigin"/>.</param>
    /// <param name="price">Dollars.</param>
    public static void PayRecharge(string orderID, string productId, string origin, string storyCode, bool isFirst, double price, string environment) { }

    /// <param name="isNewPeriod">False for one that was renewed.</param>
    public static void PayRechargeSubscription(string orderID, string productId, string origin, bool isFirst, double price, bool isNewPeriod, string environment) { }

    /// <summary>When the subscription is looked up again.</summary>
    public static void UpdateVerifySubscriptionTime(int minutes) { }

    public static void AdjustPurchase(double price, string currency, string environment, string? transactionId) { }

    public static void UpdatePaymentProperties() { }

    public static void UpdateDiamondCardProperty() { }

    /// <summary>An offer is on screen.</summary>
    public static void TimeLimitPack(string productId) { }
}
