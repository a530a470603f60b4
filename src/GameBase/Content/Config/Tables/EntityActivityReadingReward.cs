namespace Quorvel.Config;

/// <summary>The tasks of a season of reading rewards.</summary>
public sealed class EntityActivityReadingReward : ConfigTable<EntityActivityReadingReward.Data>
{
    public sealed class Data
    {
        [Field] public int ActivityID;
        [Field] public List<int> TaskID = [];
    }
}
