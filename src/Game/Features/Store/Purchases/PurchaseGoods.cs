using System.Globalization;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What an order brings: things that are counted, which the server adds, and rights.</summary>
internal sealed class PurchaseGoods(IAPData order)
{
    /// <summary>How much was in the piggy bank when it was sold.</summary>
    public const string PiggyBankDiamonds = "PiggyBankDiamonds";

    /// <summary>Item and count that a secret box has drawn.</summary>
    private const string Prize = "prize";

    private readonly string orderId = order.OrderID!;
    private readonly Dictionary<string, string> tokens = order.Tokens;
    private readonly EntityStoreInfo.Data? row = StoreGoods.RowOf(order.ProductId!);
    private readonly EntityPackage.Data? package = DataEntityManager.Instance.GetPackageByProductID(order.ProductId!);

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>The game's own name of what was bought.</summary>
    public string ShopId => row?.ProductId ?? package?.ProductId ?? "";

    /// <summary>Else it is one of the store's own rows.</summary>
    public bool IsPackage => row is null;

    public int PriceInCents => row?.PriceUSD ?? package?.PriceUSD ?? 0;

    public ItemSource Source => ShopId == "DiamondCard" ? ItemSource.res_diamond_card : ItemSource.res_purchase;

    public bool IsSecretBox => package is not null && ShopId == Activities.SecretBoxPurchaseId;

    /// <summary>Of the event that sold it; null when the order doesn't say.</summary>
    private string? Round => tokens.GetValueOrDefault(ActivitiesManager.RoundOfPurchase);

    /// <summary>What is counted.</summary>
    public List<ItemGroup> Items()
    {
        // The product may be another one in the next round.
        if (tokens.TryGetValue(PiggyBankDiamonds, out var saved))
            return int.TryParse(saved, out var diamonds) && diamonds > 0 ? [new ItemGroup(Item.Diamond, diamonds)] : [];
        if (row is not null)
        {
            var counts = row.FirstSwitch && Player.IsFirstStorePay(row.ProductId) ? row.FirstItemCountList : row.ItemCountList;
            return [.. row.ItemList.Zip(counts, static (item, count) => new ItemGroup(item, count))];
        }
        if (package is null)
            return [];
        List<ItemGroup> items = [.. package.ItemList.Zip(package.ItemCountList, static (item, count) => new ItemGroup(item, count))];
        // When nobody knows its round any more, the box holds what it surely holds.
        if (IsSecretBox && DrawPrize() is { } prize)
            items.Add(prize);
        return items;
    }

    /// <summary>Such as "Diamonds × 550"; the product's name where nothing is counted.</summary>
    public string Describe(List<ItemGroup> items, ELanguageCode language)
    {
        var things = items.Select(item => (Item)item.ItemId switch
        {
            Item.Diamond => ("STORE_DIAMONDS", $" × {CountText.Of(item.ItemCount, language)}"),
            Item.Ticket => ("STORE_TICKETS", $" × {CountText.Of(item.ItemCount, language)}"),
            Item.Coin => ("STORE_COINS", $" × {CountText.Of(item.ItemCount, language)}"),
            Item.JigsawCoin => ("JIGSAW_SHOP", $" × {CountText.Of(item.ItemCount, language)}"),
            Item.BonusPack => ("DRESS_CLOTHES", ""),
            _ => default,
        }).Where(static thing => thing != default).ToList();
        return string.Join("\n", things.DefaultIfEmpty((StoreGoods.NameOf(order.ProductId!), ""))
            .Select(thing => DataEntityManager.Instance.TranslateText(thing.Item1, language) + thing.Item2));
    }

    /// <summary>The rest: cards, passes, and events that are over with the purchase.</summary>
    public void GiveRights()
    {
        switch (ShopId)
        {
            case "DiamondCard":
                Player.PurchaseDiamondCard();
                AnalyticsUtility.UpdateDiamondCardProperty();
                break;
            case DayPassManager.DayPassPurchaseId:
                if (tokens.GetValueOrDefault("DayPassStoryCode") is { Length: > 0 } story)
                    Player.AddDayPassCard(story);
                else
                    Log.Error("DayPassStoryCode not exist!");
                TamberEventManager.Raise(new RefreshDayPassPopEvent());
                TamberEventManager.Raise(new PurchaseDayPassCardEvent());
                break;
            case ActivitiesManager.ReadingLicensePurchaseId:
                if (int.TryParse(tokens.GetValueOrDefault("ReadingLicenseId"), out var season) && season >= 1)
                {
                    Player.AddReadingRewardLicense(season);
                    TamberEventManager.Raise(new ReadingRewardLicenseSuccessEvent());
                }
                else
                    Log.Error("ReadingLicenseId not exist!");
                break;
            case var _ when tokens.ContainsKey(PiggyBankDiamonds):
                if (tokens.GetValueOrDefault("PiggyBankActivityID") is { Length: > 0 } bank)
                    Activities.PurchasePiggyBankSuccessCallBack(bank);
                else
                    Log.Error("PiggyBankActivityID not exist!");
                break;
            case var id when package is not null && ActivitiesManager.IsLimitedPack(id):
                Activities.PurchaseLimitedPackSuccessCallBack(id, Round);
                TamberEventManager.Raise(new PurchaseLimitedPackSuccessEvent());
                break;
            case var id when package is not null:
                if (IsSecretBox)
                    Player.AddSecretBoxOpenBoxCount(Round);
                if (DataEntityManager.Instance.JigsawShop.FindIndex(offer => offer.ProductId == id) is >= 0 and var place)
                    Player.SetPuzzleEventShopBuyRecordData(place);
                PackageManager.Instance.CheckProcess();
                TamberEventManager.Raise(new BuyPackageSuccessEvent(id));
                break;
        }
    }

    public void Report(List<ItemGroup> items)
    {
        // What was drawn comes last.
        var drawn = IsSecretBox && tokens.ContainsKey(Prize) ? items[^1] : null;
        foreach (var item in items)
        {
            var source = item == drawn ? ItemSource.res_secretbox_random
                : IsSecretBox ? ItemSource.res_secretbox_confirmed
                : Source;
            AnalyticsUtility.RewardGet(orderId, source.ToString(), item.ItemId, item.ItemCount);
        }
        if (drawn is not null)
            AnalyticsUtility.SecretBox(Player.SecretBoxEvent.OpenBoxCount, drawn.ItemId, drawn.ItemCount);
    }

    /// <summary>Drawn once for an order, however many tries it takes until the prize is given.</summary>
    private ItemGroup? DrawPrize()
    {
        if (tokens.GetValueOrDefault(Prize)?.Split(' ') is [var item, var count])
            return new ItemGroup(int.Parse(item, CultureInfo.InvariantCulture), int.Parse(count, CultureInfo.InvariantCulture));
        if (Activities.GetSecretBoxRandomReward(Round) is not { } prize)
            return null;
        tokens[Prize] = FormattableString.Invariant($"{prize.ItemId} {prize.ItemCount}");
        Player.UpdateDirtyFlag();
        Player.SaveLocal();
        return prize;
    }
}
