namespace Quorvel.UserData;

/// <summary>What a bonus pack can hold. Tables name them.</summary>
public enum BonusType
{
    AppearanceFace = 1,
    AppearanceHair,
    Outfit,
    Background,
    AccessoryHead,
    AccessoryFace,
    AccessoryNeck,
    AccessoryHand,
    DayPass,
}

// Rewards of every kind.
public sealed partial class PlayerDataManager
{
    /// <summary>Claims of this run whose things have come. In the next run the records that they left keep them from being made again.</summary>
    private readonly HashSet<string> given = [];

    /// <summary>
    /// The one way to give things. The server adds the money, and only with its answer come the rest and whatever the caller records in
    /// <paramref name="onSuccess"/>: all of it is saved as one.
    /// </summary>
    /// <param name="items">Clothes that the player has already are replaced by diamonds in this list, so that it can be shown afterwards.</param>
    /// <param name="isChangeImmediately">False: the counters wait for the icons that fly to them.</param>
    /// <param name="extra">What is claimed: the same claim gives once.</param>
    /// <param name="onSuccess">The new balances: diamonds, tickets, coins.</param>
    /// <param name="lastDiamondExpireTime">Below 0 for all but the diamond card.</param>
    /// <param name="isLock">The player waits for the answer. Else he hears of no missing connection either.</param>
    public void AddItems(List<ItemGroup> items, bool isChangeImmediately, string extra, Action<int, int, int>? onSuccess, Action? onFailed,
        ItemSource source, long lastDiamondExpireTime, bool isLock = true)
    {
        var packs = items.FindAll(static item => item.ItemId == (int)Item.BonusPack);
        if (packs.Sum(static pack => UserImageManager.Instance.PriceOfOwned(pack.ItemCount)) is > 0 and var diamonds)
        {
            items.RemoveAll(item => packs.Contains(item) && !UserImageManager.Instance.HasNew(item.ItemCount));
            items.Add(new ItemGroup(Item.Diamond, diamonds));
        }
        AddItems(Sum(Item.Diamond), Sum(Item.Ticket), Sum(Item.Coin), isChangeImmediately, extra, lastDiamondExpireTime, (allDiamonds, allTickets, allCoins) =>
        {
            if (extra.Length == 0 || given.Add(extra))
                items.ForEach(Keep);
            onSuccess?.Invoke(allDiamonds, allTickets, allCoins);
        }, onFailed, source, isLock);

        int Sum(Item kind) => items.Where(item => item.ItemId == (int)kind).Sum(static item => item.ItemCount);
    }

    /// <summary>Kept once, however often it is won.</summary>
    public void ObtainAvatar(int avatarId) => Own(OwnedAvatarList, avatarId);

    public void ObtainAvatarFrame(int frameId) => Own(OwnedAvatarFrameList, frameId);

    public void AddBonusPacks(List<ItemGroup> itemGroups)
    {
        foreach (var item in itemGroups)
        {
            if (item.ItemId != (int)Item.BonusPack)
                LogUtil.Error("[BonusPack]AddBonusPacks {0} {1} error!", item.ItemId, item.ItemCount);
            if (DataEntityManager.Instance.GetBonusPack(item.ItemCount) is { } pack)
                AddBonusPack(pack);
            else
                LogUtil.Error("[BonusPack] AddBonusPacks {0} is null!", item.ItemId);
        }
    }

    public void AddBonusPacks(List<EntityBonusPack.Data> bonusPacks) => bonusPacks.ForEach(AddBonusPack);

    public void AddBonusPack(int id)
    {
        if (DataEntityManager.Instance.GetBonusPack(id) is { } pack)
            AddBonusPack(pack);
    }

    public void AddBonusPack(EntityBonusPack.Data bonusPack)
    {
        foreach (var ((name, detail), count) in bonusPack.ArticleType.Zip(bonusPack.ArticleDetail).Zip(bonusPack.Count))
            if (Enum.TryParse<BonusType>(name, out var type) && Enum.IsDefined(type))
                AddBonus(type, detail, count);
            else
                LogUtil.Error("[BonusPack] BonusType not has type " + name + "!");
    }

    /// <param name="count">Things to wear are owned or not: it makes no difference.</param>
    public void AddBonus(BonusType type, string detail, int count)
    {
        if (type == BonusType.DayPass)
            AddDayPassBonus(detail);
        else if (Enum.IsDefined(type))
            AddUserImageBonus(type, detail);
        else
            LogUtil.Error("[BonusPack] BonusType {0} is illegal!", type);
    }

    /// <summary>Something for the avatar. The wardrobe shows it as new.</summary>
    public void AddUserImageBonus(BonusType type, string detail)
    {
        if (!Enum.TryParse<UserImagePart>(type.ToString(), out var part))
            LogUtil.Error("[BonusPack] UserImagePart not has Part " + type + "!");
        else if (DataEntityManager.Instance.GetUserImageInfo(part, detail) is { } article)
            UserImageManager.Instance.AddImage(part, article.Model, article.ID);
        else
            LogUtil.Error("[BonusPack] UserImagePart " + type + " not has article " + detail + "!");
    }

    /// <summary>Packs name day passes, but bring none.</summary>
    public void AddDayPassBonus(string code) { }

    /// <summary>What isn't money.</summary>
    private void Keep(ItemGroup item)
    {
        switch ((Item)item.ItemId)
        {
            case Item.Ticket or Item.Diamond or Item.Coin:
                break;
            case Item.BonusPack:
                AddBonusPack(item.ItemCount);
                break;
            case Item.JigsawCoin:
                ActivitiesManager.Instance.EnterPuzzleRound();
                // Whoever gives the coins reports them, as with all rewards.
                Jigsaw.AddCoins(item.ItemCount);
                break;
            case Item.AvatarFrame:
                ObtainAvatarFrame(item.ItemCount);
                break;
            case Item.Avatar:
                ObtainAvatar(item.ItemCount);
                break;
            default:
                LogUtil.Error("Item({0}) out of range!", item.ItemId);
                break;
        }
    }

    private void Own(List<int> owned, int id)
    {
        if (!owned.Contains(id))
            owned.Add(id);
        UpdateDirtyFlag();
        Save();
    }
}
