using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Has one store purchase checked. The goods are added afterwards, by <see cref="RqAddItemsModel"/>.</summary>
[WireRecord]
public sealed class RqPurchaseVerifyModel : RequestModelBase
{
    public string? ProductId;

    /// <summary>"#variant#" goes before the store's receipt in builds whose variant is not 0.</summary>
    public string? Receipt;

    public string? Signature;
    public string? PurchaseToken;
    public string? OrderID;

    /// <summary>Hundredths of the store currency's unit.</summary>
    public int Price;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;
}
