namespace Quorvel.Spine;

/// <summary>How the slots of figures are called that dress like the story's characters. The odd ones among them are so in all pictures.</summary>
public static class CharacterSlots
{
    // Groups of slots; behind each stands whose they are.
    public const string Hair = "hair", Race = "race", Outfit = "outfit", FemaleRace = "femalerace", MaleRace = "malerace";

    /// <summary>Behind the groups of the first and the second character.</summary>
    public const string DefaultParam = "_1", OtherParam = "_2";

    /// <summary>What has the colour of the skin.</summary>
    public static readonly IReadOnlyList<string> RaceList =
    [
        "head", "handL", "handR", "body", "armL", "armR", "egL", "legR", "fingerL", "fingerR", " earL", "earR", "eye", "closeeye", "angry",
        "eyebrowL", "eyebrowR", "eyehong",
    ];

    public static readonly IReadOnlyList<string> FemaleRaceList = [.. RaceList.Select(static slot => slot + "_F")];

    public static readonly IReadOnlyList<string> MaleRaceList = [.. RaceList.Select(static slot => slot + "_M")];
}
