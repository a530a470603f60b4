namespace Server.Models.Response;

[WireRecord]
public sealed class RpPurchaseVerifyModel : ResponseModelBase
{
    public string? ProductId;
    public string? Receipt;
    public string? Signature;
    public string? PurchaseToken;

    /// <summary>"Production" or "Sandbox".</summary>
    public string? Environment;
}
