namespace Quorvel.Config;

/// <summary>What the puzzle event sells, in the order of the shop.</summary>
public sealed class EntityActivityJigsawShop : ConfigTable<EntityActivityJigsawShop.Data>
{
    public sealed class Data
    {
        [Field] public string ProductId = "";
    }
}
