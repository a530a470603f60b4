using Quorvel;

public enum CharacterType { MC, LI, NP, AM, MO }

/// <summary>How older stories keep a figure: a catalogue, and beside it the usual look.</summary>
public sealed class CharacterConfig : EngineObject
{
    [Field] private CharacterType charType;
    [Field] private CharacterComponents? components;
    [Field] private string defaultRace = "", defaultEmotion = "", defaultPosture = "", defaultHair = "", defaultCoat = "", defaultTrousers = "";
    [Field] private string defaultSuit = "", defaultDress = "", defaultShoes = "", defaultItem = "", defaultOutfit = "";
    [Field] private OutfitComposite[] outfits = [];
    [Field] private List<string> defaultAccessory = [];

    public CharacterType CharType => charType;

    public CharacterComponents? Components => components;

    // As the catalogue has them by now.

    public string DefaultRace => components?.defaultRace ?? "";
    public string DefaultEmotion => components?.defaultEmotion ?? "";
    public string DefaultPosture => components?.defaultPosture ?? "";
    public string DefaultHair => components?.defaultHair ?? "";
    public string DefaultCoat => components?.defaultCoat ?? "";
    public string DefaultTrousers => components?.defaultTrousers ?? "";
    public string DefaultSuit => components?.defaultSuit ?? "";
    public string DefaultDress => components?.defaultDress ?? "";
    public string DefaultShoes => components?.defaultShoes ?? "";
    public string DefaultItem => components?.defaultItem ?? "";
    public string DefaultOutfit => components?.defaultOutfit ?? "";
    public IReadOnlyList<string> DefaultAccessory => components?.defaultAccessoryArray ?? [];

    public OutfitComposite? GetOutfitComposite(string name) => components?.GetOutfitComposite(name);

    /// <summary>Gives the catalogue the usual look and the outfits. False without a catalogue.</summary>
    public bool FulfillComponents()
    {
        if (components is null)
        {
            LogUtil.Error($"CharacterConfig: {Name}/ components null!");
            return false;
        }
        (components.defaultRace, components.defaultEmotion, components.defaultPosture) = (defaultRace, defaultEmotion, defaultPosture);
        (components.defaultHair, components.defaultCoat, components.defaultTrousers) = (defaultHair, defaultCoat, defaultTrousers);
        (components.defaultSuit, components.defaultDress, components.defaultShoes) = (defaultSuit, defaultDress, defaultShoes);
        (components.defaultItem, components.defaultOutfit) = (defaultItem, defaultOutfit);
        (components.defaultAccessoryArray, components.outfits) = (defaultAccessory, outfits);
        return true;
    }
}
