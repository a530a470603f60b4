namespace Server.Models.Data;

/// <summary>What a character wears in one chapter.</summary>
[WireRecord]
public sealed class CurClosetData
{
    public string? Character;

    /// <summary>The face.</summary>
    public string? CurRace;

    public string? CurHair;
    public string? CurOutfit;

    /// <summary>The held item.</summary>
    public string? CurAttach;

    public HashSet<string> CurAccessories = [];
}
