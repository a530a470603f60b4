public static class IAPStateExtensions
{
    /// <summary>It was paid, and its goods aren't there yet.</summary>
    public static bool NeedVerify(this IAPState state) => state is IAPState.FinishPurchase or IAPState.BeginVerify or IAPState.Verified;
}

public static class IAPDataExtensions
{
    private const string WebCheckout = "isWC";

    /// <summary>Paid on a web page, which settles it itself.</summary>
    public static bool IsWCOrder(this IAPData? order) => order?.Tokens?.GetValueOrDefault(WebCheckout) == "1";

    /// <summary>The server can still be asked for it.</summary>
    public static bool NeedVerify(this IAPData order) => order.Status.NeedVerify() && order.Tokens is { Count: > 0 } && !order.IsWCOrder();
}
