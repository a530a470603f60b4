namespace Server.Models.Request;

/// <summary>Buys the avatar parts in the cart, each given by id and diamond price.</summary>
[WireRecord]
public sealed class RqPurchasePlayerImageComponents : RequestModelBase
{
    public string? ModelId;
    public (string Id, int Price)? Face;
    public (string Id, int Price)? Hair;
    public (string Id, int Price)? Outfit;

    /// <summary>By slot, for example "AccessoryHead".</summary>
    public Dictionary<string, (string Id, int Price)?>? Accessories;

    public (string Id, int Price)? Background;
}
