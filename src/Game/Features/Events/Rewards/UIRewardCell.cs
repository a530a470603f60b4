namespace Quorvel.UI;

/// <summary>The picture of an item, as a view's template gives it.</summary>
public sealed class ItemSpriteList
{
    /// <summary>An <see cref="Item"/>.</summary>
    [Field] public int Id;

    [Field] public Sprite? Sprite;
}

/// <summary>One thing won: its picture and how many, or a frame for the player's picture.</summary>
public sealed class UIRewardCell : Component
{
    [Field] public SceneObject Cell = null!;
    [Field] public Image Icon = null!;
    [Field] public UITextLocalization Count = null!;
    [Field] public SceneObject? Fx;
    [Field] public SceneObject FrameNode = null!;
    [Field] public SceneObject NormalNode = null!;

    /// <param name="icons">Pictures of money. A cell whose item has none keeps the template's.</param>
    public void Show(ItemGroup item, List<ItemSpriteList> icons)
    {
        FrameNode.SetActive(item.ItemId == (int)Item.AvatarFrame);
        NormalNode.SetActive(item.ItemId != (int)Item.AvatarFrame);
        switch ((Item)item.ItemId)
        {
            case Item.AvatarFrame:
                ProfilePictures.PutFrame(FrameNode, item.ItemCount)?.SetUnlockState();
                break;
            case Item.Avatar:
                ShowPicture(ResourcesAsset.Load<Sprite>($"UserAvatar/{item.ItemCount}"), "");
                break;
            case Item.JigsawCoin or < Item.BonusPack:
                ShowPicture(icons.Find(icon => icon.Id == item.ItemId)?.Sprite, CountText.Times(item.ItemCount));
                break;
            default:
                if (DataEntityManager.Instance.GetBonusPack(item.ItemCount) is { } pack)
                    ShowPicture(DataEntityManager.Instance.GetBonusPackIcon(pack.Icon), CountText.Times(pack.ShownCount));
                break;
        }
    }

    private void ShowPicture(Sprite? sprite, string count)
    {
        if (sprite.Alive())
            Icon.Sprite = sprite;
        Count.text = count;
    }
}
