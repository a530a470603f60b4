namespace Server.Models.Response;

/// <summary>Times are Unix milliseconds.</summary>
[WireRecord]
public sealed class RpPurchaseSubscriptionModel : ResponseModelBase
{
    public string? ProductId;
    public long StartTimeMillis;
    public long ExpiryTimeMillis;
    public bool AutoRenewing;
    public long AutoRenewingTimeMillis;
    public int PurchaseType;
    public long UserCancellationTimeMillis;
    public int PaymentState;

    /// <summary>"Production" or "Sandbox".</summary>
    public string? Environment;
}
