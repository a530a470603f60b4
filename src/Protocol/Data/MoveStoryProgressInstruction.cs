namespace Server.Models.Data;

[WireRecord]
public sealed class MoveStoryProgressInstruction : InstructionData
{
    public string? StoryCode;

    /// <summary>Counts from 1.</summary>
    public int ChapterIndex;

    /// <summary>The lines that count as read.</summary>
    public int ChapterLine;
}
