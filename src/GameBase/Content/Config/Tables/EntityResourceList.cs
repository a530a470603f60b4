namespace Quorvel.Config;

/// <summary>What a chapter needs, and the script's line that first needs it.</summary>
public sealed class EntityResourceList : ConfigTable<EntityResourceList.Data>
{
    public sealed class Data
    {
        [Field] public string Path = "";
        [Field] public int Line;
    }
}
