namespace Quorvel.Config;

/// <summary>Tasks, and what they bring.</summary>
public sealed class EntityTask : ConfigTable<EntityTask.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Desc = "";
        [Field] public int Times;
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCount = [];
        [Field] public bool Enabled;
        [Field] public bool Once;
        [Field] public string Parameter = "";
        [Field] public int IconId;
        [Field] public int TaskType;
    }
}
