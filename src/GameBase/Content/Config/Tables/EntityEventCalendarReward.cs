namespace Quorvel.Config;

/// <summary>The gifts of a month; a row's place is its day.</summary>
public sealed class EntityEventCalendarReward : ConfigTable<EntityEventCalendarReward.Data>
{
    public sealed class Data
    {
        [Field] public int Day;
        [Field] public List<int> ItemIDs = [];
        [Field] public List<int> ItemCounts = [];
    }
}
