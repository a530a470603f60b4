namespace Quorvel.Config;

/// <summary>Packs of several goods with a picture of their own.</summary>
public sealed class EntityBonusPack : ConfigTable<EntityBonusPack.Data>
{
    public sealed class Data
    {
        [Field] public int ID;
        [Field] public string Icon = "";
        [Field] public List<string> ArticleType = [];
        [Field] public List<string> ArticleDetail = [];
        [Field] public List<int> Count = [];

        /// <summary>What players read beside it: several things together are one pack.</summary>
        public int ShownCount => Count is [var only] ? only : 1;
    }
}
