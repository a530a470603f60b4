namespace Quorvel.Config;

/// <summary>Gifts for the first days.</summary>
public sealed class EntityNewHandDayReward : ConfigTable<EntityNewHandDayReward.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Name = "";
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCount = [];
    }
}
