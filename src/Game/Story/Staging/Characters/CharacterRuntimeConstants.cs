/// <summary>What a character is put together from. The names of their pieces and the parts of a look are built from these words.</summary>
public static class CharacterRuntimeConstants
{
    public const string Face = "face";
    public const string Body = "body";
    public const string Hair = "hair";
    public const string Coat = "coat";
    public const string Trousers = "trousers";
    public const string Suit = "suit";
    public const string Dress = "dress";
    public const string Shoes = "shoes";
    public const string Item = "item";
    public const string Outfit = "outfit";
    public const string Accessory = "accessory";

    /// <summary>In the names of pieces.</summary>
    public const string Accessory_Short = "acc";

    // Looks that are chosen as a whole
    public const string WholeBody = "wholebody";
    public const string Multi = "multi";
    public const string Pet = "pet";

    public const string Default = "default";
    public const string Smile = "smile";

    // Races
    public const string White = "W";
    public const string Latin = "L";
    public const string Asian = "A";
    public const string Black = "B";

    public static readonly IReadOnlyList<string> Races = [White, Latin, Asian, Black];
}
