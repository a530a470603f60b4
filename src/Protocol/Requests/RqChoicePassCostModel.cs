using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>No call of the game sends this.</summary>
[WireRecord]
public sealed class RqChoicePassCostModel : RequestModelBase
{
    public uint Amount;
    public string? StoryCode;
    public int ChapterIndex;
    public SimplePlayerModel? Player;
    public string? Extra;
    public uint ScriptVersion;
}
