using System.Numerics;
using static CharacterRuntimeConstants;

/// <summary>What a figure can be put together from: its pieces with their places, the choices of each kind, and the usual look.</summary>
public sealed class CharacterComponents : EngineObject
{
    /// <summary>Three letters, then the folder of the pieces.</summary>
    [Field] public string atlasName = "";

    [Field] public List<string> spriteNames = [];

    /// <summary>In units, one for each piece.</summary>
    [Field] public List<Vector3> localPositions = [];

    [Field] public List<int> sortingOrders = [];

    /// <summary>
    /// For the content builder: names and patterns with a star, from the lowest piece to the uppermost. Empty for figures whose pieces lie as usual.
    /// </summary>
    [Field] public string[] order = [];

    [Field] public string[] raceArray = [];
    [Field] public string[] faceArray = [];
    [Field] public string[] emotionArray = [];
    [Field] public string[] postureArray = [];
    [Field] public string[] hairArray = [];
    [Field] public string[] coatArray = [];
    [Field] public string[] trousersArray = [];
    [Field] public string[] suitArray = [];
    [Field] public string[] dressArray = [];
    [Field] public string[] shoesArray = [];
    [Field] public string[] itemArray = [];
    [Field] public string[] accessoryArray = [];

    [Field] public string defaultRace = "";
    [Field] public string defaultEmotion = "";
    [Field] public string defaultPosture = "";
    [Field] public string defaultHair = "";
    [Field] public string defaultCoat = "";
    [Field] public string defaultTrousers = "";
    [Field] public string defaultSuit = "";
    [Field] public string defaultDress = "";
    [Field] public string defaultShoes = "";
    [Field] public string defaultItem = "";
    [Field] public string defaultOutfit = "";
    [Field] public List<string> defaultAccessoryArray = [];
    [Field] public OutfitComposite[] outfits = [];

    /// <returns>-1 when there is no such piece.</returns>
    public int GetSpriteIndex(string name) => spriteNames.IndexOf(name);

    public string GetSpriteName(int index) => spriteNames[index];

    public Vector3 GetLocalPosition(int index) => localPositions[index];

    public int GetSortingOrder(int index) => sortingOrders[index];

    public List<string> GetFaceSpriteList(string race, string emotion) => OfRace(race, Face, emotion);

    public List<string> GetBodySpriteList(string race, string posture) => OfRace(race, Body, posture);

    public List<string> GetHairSpriteList(string name) => Plain(Hair, name);

    public List<string> GetCoatSpriteList(string name) => Plain(Coat, name);

    public List<string> GetTrousersSpriteList(string name) => Plain(Trousers, name);

    public List<string> GetSuitSpriteList(string name) => Plain(Suit, name);

    public List<string> GetDressSpriteList(string name) => Plain(Dress, name);

    public List<string> GetShoesSpriteList(string name) => Plain(Shoes, name);

    /// <summary>The item as people of that race hold it, where there is such a one.</summary>
    public List<string> GetItemSpriteList(string name, string race) => Plain(CharacterRuntimeConstants.Item, name, race);

    public List<string> GetAccessoryArraySpriteList(IEnumerable<string> accessories) => [.. accessories.SelectMany(accessory => Plain(Accessory_Short, accessory))];

    public List<string> GetAccessorySpriteList(string part, string name) => Plain("acc_" + part, name);

    public List<string> GetOutfitSpriteList(string outfit) =>
        [.. ((string[])[Coat, Trousers, Suit, Dress, Shoes]).SelectMany(kind => Plain(kind, outfit))];

    public List<string> GetSpriteList(string prefix) =>
        prefix.Length == 0 ? [] : spriteNames.FindAll(name => name.StartsWith(prefix, StringComparison.Ordinal));

    /// <summary>The races.</summary>
    public List<string> GetFaceList() => [.. raceArray];

    public List<string> GetEmotionList() => [.. emotionArray];

    public List<string> GetPostureList() => [.. postureArray];

    public List<string> GetHairList() => [.. hairArray];

    public List<string> GetCoatList() => [.. coatArray];

    public List<string> GetTrousersList() => [.. trousersArray];

    public List<string> GetSuitList() => [.. suitArray];

    public List<string> GetDressList() => [.. dressArray];

    public List<string> GetShoesList() => [.. shoesArray];

    public List<string> GetItemList() => [.. itemArray];

    public List<string> GetAccessoryList() => [.. accessoryArray];

    /// <summary>What the names of all pieces begin with.</summary>
    public List<string> GetAll()
    {
        var all = new List<string>();
        foreach (var race in raceArray)
        {
            all.AddRange(emotionArray.Select(emotion => $"{race}_face_{emotion}"));
            all.AddRange(postureArray.Select(posture => $"{race}_body_{posture}"));
        }
        foreach (var (kind, options) in ((string, string[])[])[(Hair, hairArray), (Coat, coatArray), (Trousers, trousersArray), (Suit, suitArray),
            (Dress, dressArray), (Shoes, shoesArray), (CharacterRuntimeConstants.Item, itemArray), (Accessory_Short, accessoryArray)])
            all.AddRange(options.Select(option => $"{kind}_{option}"));
        return all;
    }

    public OutfitComposite? GetOutfitComposite(string name) => Array.Find(outfits, outfit => outfit.Outfit == name);

    private List<string> OfRace(string race, string kind, string name) =>
        race.Length == 0 || name.Length == 0 ? [] : GetSpriteList($"{race}_{kind}_{name}");

    private List<string> Plain(string kind, string name, string race = "")
    {
        if (name.Length == 0)
            return [];
        return race.Length > 0 && GetSpriteList($"{kind}_{name}{race}") is { Count: > 0 } ofRace ? ofRace : GetSpriteList($"{kind}_{name}");
    }
}

/// <summary>Clothes that are chosen together.</summary>
public sealed class OutfitComposite
{
    [Field] public string Outfit = "";
    [Field] public string Coat = "";
    [Field] public string Trousers = "";
    [Field] public string Suit = "";
    [Field] public string Dress = "";
    [Field] public string Shoes = "";
    [Field] public string Item = "";

    /// <summary>Empty: the usual one.</summary>
    [Field] public string Posture = "";
}
