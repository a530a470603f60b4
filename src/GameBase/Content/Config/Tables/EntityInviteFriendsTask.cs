namespace Quorvel.Config;

/// <summary>What invited friends do, and what it brings.</summary>
public sealed class EntityInviteFriendsTask : ConfigTable<EntityInviteFriendsTask.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Desc = "";
        [Field] public int TotalCount;
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCount = [];
        [Field] public bool Enabled;
    }
}
