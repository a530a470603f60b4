/// <summary>Something won or paid.</summary>
/// <param name="itemId">An <see cref="Item"/>.</param>
/// <param name="itemCount">How many. For pictures, frames and bonus packs it is the number of the picture, frame or pack.</param>
public sealed class ItemGroup(int itemId, int itemCount)
{
    public int ItemId = itemId;
    public int ItemCount = itemCount;

    public ItemGroup(Item item, int itemCount) : this((int)item, itemCount) { }
}
