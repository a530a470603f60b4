using Quorvel.Purchasing;

/// <summary>One product to register with the store.</summary>
/// <param name="Price">Dollars.</param>
public sealed record StoreItem(string PurchaseIdChannel, ProductType Type, float Price);

/// <summary>What the tables sell, by the names that the store knows.</summary>
public static class StoreGoods
{
    private const float CentsPerDollar = 100;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    /// <summary>Also what is off sale: it may have been paid for before. A product in several tables is the store row's.</summary>
    public static List<StoreItem> All() =>
    [
        .. Tables.GetStoreInfoList().Values.Select(static row => new StoreItem(row.ProductIdChannel, (ProductType)row.Type, row.PriceUSD / CentsPerDollar)),
        .. Tables.GetDisposablePackageDic().Values.Concat(Tables.GetTimeLimitedPackageDic().Values).Concat(Tables.GetActivityPackageDic().Values)
            .Select(static row => new StoreItem(Tables.GetChannelProductID(row), (ProductType)row.Type, row.PriceUSD / CentsPerDollar)),
    ];

    /// <summary>Null for a package.</summary>
    public static EntityStoreInfo.Data? RowOf(string channelProductId) =>
        Tables.GetStoreInfoList().Values.FirstOrDefault(row => row.ProductIdChannel == channelProductId);

    /// <summary>A text id.</summary>
    public static string NameOf(string channelProductId) => RowOf(channelProductId)?.Name ?? Tables.GetPackageByProductID(channelProductId)?.Name ?? channelProductId;
}
