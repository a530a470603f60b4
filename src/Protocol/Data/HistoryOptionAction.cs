namespace Server.Models.Data;

/// <summary>One choice, with the look that came with it.</summary>
[WireRecord]
public sealed class HistoryOptionAction
{
    public string? ChoiceLetter;

    /// <summary>As the script has it.</summary>
    public string? RawText;

    /// <summary>The face.</summary>
    public string? Race;

    public string? Hair;
    public string? Outfit;
    public HashSet<string> Accessories = [];
}
