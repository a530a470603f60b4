namespace Quorvel.Config;

/// <summary>The levels of a season of reading rewards.</summary>
public sealed class EntityReadingReward : ConfigTable<EntityReadingReward.Data>
{
    public sealed class Data
    {
        [Field] public int LevelID;
        [Field] public int RequiredExp;
        [Field] public int Cost;
        [Field] public int BasicItemIcon;
        [Field] public int BasicItemList;
        [Field] public int BasicItemCount;
        [Field] public int UpgreadeItemIcon;
        [Field] public int UpgreadeItemList;
        [Field] public int UpgreadeItemCount;
    }
}
