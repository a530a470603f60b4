namespace Quorvel.Config;

/// <summary>Pictures of the puzzle event.</summary>
public sealed class EntityActivityJigsawPicture : ConfigTable<EntityActivityJigsawPicture.Data>
{
    public sealed class Data
    {
        [Field] public string PictureFileName = "";
        [Field] public string MainPictureName = "";
        [Field] public string OriginPictureName = "";
        [Field] public int PictureId;
        [Field] public string PrePictureName = "";
        [Field] public string JigsawPath = "";
        [Field] public string StoryLocId = "";
        [Field] public int Scale;
        [Field] public int JigsawBorderOffsetX;
        [Field] public int JigsawBorderOffsetY;
        [Field] public int JigsawCheckRadius;
    }
}
