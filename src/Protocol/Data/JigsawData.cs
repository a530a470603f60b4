namespace Server.Models.Data;

[WireRecord]
public sealed class JigsawData
{
    /// <summary>The picture.</summary>
    public string? JigsawName;

    /// <summary>Pieces in their place.</summary>
    public List<int>? CompletePartId;

    public List<int>? UnlockedPartId;
    public bool IsCompleted;
}
