namespace Quorvel.Config;

/// <summary>Gifts for a number of invited friends.</summary>
public sealed class EntityInviteFriendsProgress : ConfigTable<EntityInviteFriendsProgress.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public int Progress;
        [Field] public List<int> ItemList = [];
        [Field] public List<int> ItemCount = [];
        [Field] public bool Enabled;
    }
}
