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
    /// <summary>Grants all that a reward lists. What isn't money is the player's at once; money comes with the server's answer.</summary>
    /// <param name="isChangeImmediately">False: the counters wait for the icons that fly to them.</param>
    /// <param name="extra">What is claimed: the server pays the same claim once.</param>
    /// <param name="onSuccess">The new balances: diamonds, tickets, coins.</param>
    /// <param name="lastDiamondExpireTime">Below 0 for all but the diamond card.</param>
    public void AddItems(List<ItemGroup> items, bool isChangeImmediately, string extra, Action<int, int, int>? onSuccess, Action? onFailed,
        ItemSource source, long lastDiamondExpireTime)
    {
        int diamonds = 0, tickets = 0, coins = 0;
        foreach (var item in items)
            switch ((Item)item.ItemId)
            {
                case Item.Ticket:
                    tickets += item.ItemCount;
                    break;
                case Item.Diamond:
                    diamonds += item.ItemCount;
                    break;
                case Item.Coin:
                    coins += item.ItemCount;
                    break;
                case Item.BonusPack:
                    AddBonusPack(item.ItemCount);
                    break;
                case Item.JigsawCoin:
                    SetPuzzleCoinData(item.ItemCount, true, source.ToString(), extra.Length > 0);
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
        AddItems(diamonds, tickets, coins, isChangeImmediately, extra, lastDiamondExpireTime, onSuccess, onFailed, source);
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
        {
            var model = $"Model_{article.Model}";
            AddUserImage(part, model, article.ID);
            UserDataManager.Instance.AddUserImageToBeWornList(part, model, article.ID);
        }
        else
            LogUtil.Error("[BonusPack] UserImagePart " + type + " not has article " + detail + "!");
    }

    /// <summary>Packs name day passes, but bring none.</summary>
    public void AddDayPassBonus(string code) { }

    private void Own(List<int> owned, int id)
    {
        if (!owned.Contains(id))
            owned.Add(id);
        UpdateDirtyFlag();
        Save();
    }
}
