namespace Quorvel.UserData;

/// <summary>What a character looks like at one moment.</summary>
public sealed class AppearanceData
{
    public string CharacterName = "";
    public string? CurFace, CurHair, CurOutfit, CurAttach, CurEmotion;
    public List<string> CurAccessory = [];
    public List<string> Races = [], Hairs = [], Outfits = [], Attaches = [], Accessories = [];

    public AppearanceData() { }

    /// <param name="accessory">Kept, not copied.</param>
    public AppearanceData(
        string characterName, string? face, string? hair, string? outfit, string? attach, string? emotion, List<string> accessory)
    {
        CharacterName = characterName;
        (CurFace, CurHair, CurOutfit, CurAttach, CurEmotion) = (face, hair, outfit, attach, emotion);
        CurAccessory = accessory;
    }
}
