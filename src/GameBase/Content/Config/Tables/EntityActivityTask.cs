namespace Quorvel.Config;

/// <summary>What players do for an event.</summary>
public sealed class EntityActivityTask : ConfigTable<EntityActivityTask.Data>
{
    public sealed class Data
    {
        [Field] public int TaskID;
        [Field] public int TaskTrigger;
        [Field] public int Count;
        [Field] public string Parameter = "";
    }
}
