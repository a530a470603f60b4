/*
 * Holds the goods of the store, three kinds of packages, bonus packs and adverts, and finds them
 * by product id, app store id, order or price. LoadStore reads the tables first and then derives
 * the dictionaries and the highest orders from them. Lookups by the game's own id use the
 * dictionaries, while those by app store id or order go through the lists. Price lookups take the
 * row nearest to an average payment. A bonus pack's icon is reached from id to row to icon name to
 * sprite, and a step that lacks its input logs an error and gives null.
 */
using Quorvel.Assets;

namespace Quorvel.Config;

// What is sold, and what adverts bring.
public sealed partial class DataEntityManager
{
    /// <summary>The place in the store that is offered by what players paid before.</summary>
    private const int PersonalPosition = 5;

    /// <summary>
    /// Each list has a dictionary of the same rows below. LoadStore sets both; a change to just one
    /// would make lookups by order or app store id disagree with those by ProductId.
    /// </summary>
    private List<EntityStoreInfo.Data> storeInfo = [];
    private List<EntityPackage.Data> disposablePackage = [], timeLimitedPackage = [], activityPackage = [];
    private Dictionary<string, EntityStoreInfo.Data> storeInfoDic = [];
    private Dictionary<string, EntityPackage.Data> disposablePackageDic = [], timeLimitedPackageDic = [], activityPackageDic = [];

    /// <summary>Offers come by their order, up to this one.</summary>
    public int disposablePackageMaxOrder { get; private set; }

    /// <summary>Offers come by their order, up to this one.</summary>
    public int timeLimitedPackageMaxOrder { get; private set; }

    /// <summary>By id.</summary>
    public Dictionary<int, EntityBonusPack.Data> BonusPackDic { get; } = [];

    public List<EntityAdvertisement.Data> Advertisement { get; private set; } = [];

    /// <summary>By the price of a choice: what it costs after each number of adverts.</summary>
    public Dictionary<int, List<int>> ChoiceAdsDict { get; private set; } = [];

    /// <summary>
    /// An unknown id gives null without a log, unlike the lookup by app store id below.
    /// </summary>
    public EntityStoreInfo.Data? GetStoreInfoData(string id) => storeInfoDic.GetValueOrDefault(id);

    /// <param name="productId">Its name at the app store.</param>
    public EntityStoreInfo.Data? GetStoreInfoByProductID(string productId)
    {
        // Compares ProductIdChannel, not the ProductId that keys the dictionary. The first match
        // wins.
        var row = storeInfo.Find(row => row.ProductIdChannel == productId);
        if (row is null)
            Log.Error("Sheet Store not find: productId is " + productId);
        return row;
    }

    /// <summary>By the game's own product id.</summary>
    public Dictionary<string, EntityStoreInfo.Data> GetStoreInfoList() => storeInfoDic;

    /// <summary>Of the goods that are offered personally, those whose price is nearest.</summary>
    /// <param name="averagePayment">Dollars.</param>
    public EntityStoreInfo.Data? GeStoreInfoByHistoryPayment(float averagePayment) =>
        storeInfoDic.Values.Where(static row => row.Position == PersonalPosition).MinBy(row => DistanceTo(row.PriceUSD, averagePayment));

    public EntityPackage.Data? GetDisposablePackageData(string id) => disposablePackageDic.GetValueOrDefault(id);

    public EntityPackage.Data? GeTimeLimitedPackageData(string id) => timeLimitedPackageDic.GetValueOrDefault(id);

    public EntityPackage.Data? GetActivityPackageData(string id) => activityPackageDic.GetValueOrDefault(id);

    /// <summary>
    /// Orders may have gaps, so a caller that counts up to the highest order must expect null on
    /// the way.
    /// </summary>
    public EntityPackage.Data? GetDisposablePackageDataByOrder(int order) => disposablePackage.Find(row => row.Order == order);

    public EntityPackage.Data? GeTimeLimitedPackageDataByOrder(int order) => timeLimitedPackage.Find(row => row.Order == order);

    // By its name at the app store.

    public EntityPackage.Data? GetDisposablePackageByProductID(string productId) => disposablePackage.Find(row => row.ProductIdGP == productId);

    public EntityPackage.Data? GetTimeLimitedPackageByProductID(string productId) => timeLimitedPackage.Find(row => row.ProductIdGP == productId);

    public EntityPackage.Data? GetActivityPackageByProductID(string productId) => activityPackage.Find(row => row.ProductIdGP == productId);

    /// <summary>
    /// The kinds are tried in this order and the first hit wins: an id that stands in both the
    /// disposable and the activity table gives the disposable row. A later list is searched only
    /// when the earlier ones have nothing.
    /// </summary>
    public EntityPackage.Data? GetPackageByProductID(string productId) =>
        GetDisposablePackageByProductID(productId) ?? GetTimeLimitedPackageByProductID(productId) ?? GetActivityPackageByProductID(productId);

    public string GetChannelProductID(EntityPackage.Data data) => data.ProductIdGP;

    /// <summary>
    /// This is the manager's own dictionary, as with the two below: what a caller adds or removes
    /// changes later lookups.
    /// </summary>
    public Dictionary<string, EntityPackage.Data> GetDisposablePackageDic() => disposablePackageDic;

    public Dictionary<string, EntityPackage.Data> GetTimeLimitedPackageDic() => timeLimitedPackageDic;

    public Dictionary<string, EntityPackage.Data> GetActivityPackageDic() => activityPackageDic;

    /// <summary>The offer whose price is nearest.</summary>
    /// <param name="averagePayment">Dollars.</param>
    public EntityPackage.Data? GeTimeLimitedPackageDataByHistoryPayment(float averagePayment) =>
        timeLimitedPackageDic.Values.MinBy(row => DistanceTo(row.PriceUSD, averagePayment));

    public EntityBonusPack.Data? GetBonusPack(int id)
    {
        // An unknown id is logged and still comes back as null, so callers must test the result.
        var pack = BonusPackDic.GetValueOrDefault(id);
        if (pack is null)
            LogUtil.Error("[GetBonusPack] BonusPack ID {0} is null!", id);
        return pack;
    }

    /// <summary>
    /// An unknown id leaves two errors in the log: one for the missing pack, and one from the
    /// overload that receives the null row.
    /// </summary>
    public Sprite? GetBonusPackIcon(int id) => GetBonusPackIcon(GetBonusPack(id));

    public Sprite? GetBonusPackIcon(EntityBonusPack.Data? data)
    {
        if (data is not null)
            return GetBonusPackIcon(data.Icon);
        LogUtil.Error("[DataEntityManager] GetBonusPackIcon data is null!");
        return null;
    }

    public Sprite? GetBonusPackIcon(string? iconName)
    {
        // An empty name stops here and never reaches the loader.
        if (!string.IsNullOrEmpty(iconName))
            return ResourcesWrapper.LoadBonusPackIcon(iconName);
        LogUtil.Error("[DataEntityManager] GetBonusPackIcon iconName is null!");
        return null;
    }

    public EntityAdvertisement.Data? GetAdvertisement(string id) => Advertisement.Find(row => row.ID == id);

    /// <summary>Null for a price that adverts don't change.</summary>
    public List<int>? GetChoiceAdsArray(int cost) => ChoiceAdsDict.GetValueOrDefault(cost);

    /// <summary>
    /// Table prices are whole cents and payments are dollars: 499 against 5.5 gives |4.99 - 5.5| =
    /// 0.51. The f matters, since 499 / 100 in whole numbers would be 4. At equal distance, MinBy
    /// in the callers keeps the row it met first, and it gives null when there are no rows.
    /// </summary>
    private static float DistanceTo(int cents, float dollars) => Math.Abs(cents / 100f - dollars);

    private void LoadStore()
    {
        storeInfo = Load<EntityStoreInfo>("Config/Store/StoreInfo_GooglePlay").DataList;
        disposablePackage = Load<EntityPackage>("Config/Package/Package_Disposable").DataList;
        timeLimitedPackage = Load<EntityPackage>("Config/Package/Package_TimeLimited").DataList;
        activityPackage = Load<EntityPackage>("Config/Package/Package_Activity").DataList;
        // The dictionaries and highest orders are built from the lists just read, so these lines
        // must stay below the loads.
        storeInfoDic = Index(storeInfo, static row => row.ProductId);
        disposablePackageDic = Index(disposablePackage, static row => row.ProductId);
        timeLimitedPackageDic = Index(timeLimitedPackage, static row => row.ProductId);
        activityPackageDic = Index(activityPackage, static row => row.ProductId);
        // The highest order, not the number of rows: orders 1, 2 and 4 give 4. DefaultIfEmpty
        // supplies a 0 for an empty table, on which Max would throw.
        disposablePackageMaxOrder = disposablePackage.Select(static row => row.Order).DefaultIfEmpty().Max();
        timeLimitedPackageMaxOrder = timeLimitedPackage.Select(static row => row.Order).DefaultIfEmpty().Max();

        // This dictionary has no setter and is refilled in place. Without Clear, a second load
        // would report the ids it already holds as not unique and keep their old rows.
        BonusPackDic.Clear();
        // Of rows with the same id the first stays; later ones are logged and dropped.
        foreach (var pack in Load<EntityBonusPack>("Config/BonusPack/BonusPack").DataList)
            if (!BonusPackDic.TryAdd(pack.ID, pack))
                LogUtil.Error("[DataEntityManager] BonusPack ID {0} is not unique!", pack.ID);
        Advertisement = Load<EntityAdvertisement>("Config/Advertisement/Advertisement").DataList;
        // Rows are indexed by cost, then cut down to their lists: a row with CostCount 20 and the
        // values 15, 10 makes GetChoiceAdsArray(20) return 15, 10.
        ChoiceAdsDict = Index(Load<EntityChoiceAds>("Config/ChoiceAds/ChoiceAds").DataList, static row => row.CostCount)
            .ToDictionary(static entry => entry.Key, static entry => entry.Value.IntArrayVal);
    }
}
