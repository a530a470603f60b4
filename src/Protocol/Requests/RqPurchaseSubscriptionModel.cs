using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Has a store subscription checked.</summary>
[WireRecord]
public sealed class RqPurchaseSubscriptionModel : RequestModelBase
{
    public string? ProductId;

    /// <summary>"#variant#" goes before the store's receipt in builds whose variant is not 0.</summary>
    public string? Receipt;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;
}
