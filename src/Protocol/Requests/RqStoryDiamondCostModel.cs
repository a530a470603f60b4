using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Pays for an option of a story choice.</summary>
[WireRecord]
public sealed class RqStoryDiamondCostModel : RequestModelBase
{
    public uint Amount;
    public string? StoryCode;
    public int ChapterIndex;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;

    /// <summary>The choice's position tag, "#" and the chosen option.</summary>
    public string? Extra;

    /// <summary>The id of the asset manifest in use.</summary>
    public uint ScriptVersion;
}
