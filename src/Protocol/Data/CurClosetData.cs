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

    /// <summary>Nobody could tell them apart. Parts that are missing show nothing.</summary>
    public bool IsSame(CurClosetData other) =>
        IsSame(CurRace, other.CurRace) && IsSame(CurHair, other.CurHair) && IsSame(CurOutfit, other.CurOutfit) && IsSame(CurAttach, other.CurAttach)
        && CurAccessories.SetEquals(other.CurAccessories);

    private static bool IsSame(string? part, string? other) => (part ?? "") == (other ?? "");
}
