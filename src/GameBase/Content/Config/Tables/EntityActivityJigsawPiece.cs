namespace Quorvel.Config;

/// <summary>The pieces of the puzzle event, what each costs and brings.</summary>
public sealed class EntityActivityJigsawPiece : ConfigTable<EntityActivityJigsawPiece.Data>
{
    public sealed class Data
    {
        [Field] public string PictureFileName = "";
        [Field] public int JigsawIndex;
        [Field] public int PositionIndex;
        [Field] public int CostJigsawCoin;
        [Field] public List<int> RewardID = [];
        [Field] public List<int> RewardCount = [];
        [Field] public int ShapeType;
    }
}
