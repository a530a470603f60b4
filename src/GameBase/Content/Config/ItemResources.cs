/*
 * Finds pictures by scanning two lists from the start, one by item and one by sprite name, so the
 * first match counts. A search without a match logs an error and returns null, which callers must
 * handle.
 */
namespace Quorvel.Config;

/// <summary>Pictures of what players own and win.</summary>
public sealed class ItemResources : EngineObject
{
    [Field] public List<ItemEntry> _ItemEntryList = [];

    /// <summary>Pictures that belong to no item, found by their names.</summary>
    [Field] public List<Sprite> _SpriteList = [];

    public Sprite? GetItemSprite(Item itemID) => Find(itemID)?._itemSprite;

    public Sprite? GetItemSpriteMax(Item itemID) => Find(itemID)?._itemSpriteMax;

    public Sprite? GetItemSprite(string spriteName)
    {
        // Alive is tested first, so Name is read only from sprites that pass it.
        var sprite = _SpriteList.Find(sprite => sprite.Alive() && sprite.Name == spriteName);
        if (sprite is null)
            LogUtil.Error("[ItemResources] can not find Item Sprite: " + spriteName);
        return sprite;
    }

    private ItemEntry? Find(Item item)
    {
        var entry = _ItemEntryList.Find(entry => entry._itemID == item);
        if (entry is null)
            LogUtil.Error("[ItemResources] can not find Item Sprite: {0}", item);
        return entry;
    }

    public sealed class ItemEntry
    {
        [Field] public Item _itemID;
        /// <summary>
        /// When null, callers get null without a logged error, because the entry itself was found.
        /// </summary>
        [Field] public Sprite? _itemSprite;
        [Field] public Sprite? _itemSpriteMax;
    }
}
