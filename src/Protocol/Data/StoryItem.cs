namespace Server.Models.Data;

[WireRecord]
public sealed class StoryItem
{
    public string? ItemId;

    /// <summary>0 = not gained yet.</summary>
    public int ItemProgress;

    /// <summary>What a view has to point out: 1 = newly gained, 2 = progress made.</summary>
    public int ItemNew;
}
