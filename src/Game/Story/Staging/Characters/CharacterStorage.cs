using Quorvel;
using Quorvel.Scene;

/// <summary>
/// The characters loaded for the open story. Scripts name a character; what it looks like can depend on choices of the reader and on the story,
/// so each name points to an appearance, and each appearance is one figure. Speakers follow the pointer; looks belong to the appearance.
/// </summary>
public sealed class CharacterStorage
{
    // One whose object has gone counts as absent until the next cleaning.
    private readonly Dictionary<string, CharacterBase?> characters = [];
    private readonly Dictionary<string, string> appearanceNames = [];

    private static StoryDirector Director => StoryDirector.Instance;

    public bool IsAnyInSilhouetteMode => characters.Values.Any(static character => character.Alive() && character.IsSilhouetteMode);

    /// <summary>Where new characters wait: in the middle, with their feet on the ground.</summary>
    public static System.Numerics.Vector3 GetTempCharacterOffsetPosition() => new(0, GlobalSettings.Current.characterDisplayOffsetY, 0);

    /// <summary>The name with the chosen gender and the state that the story gave the character.</summary>
    public static string TransAppearanceName(string name)
    {
        name = Director.SDM.GetGenderCharacterName(name);
        return Director.StoryConfig?._statefulCharacters.Contains(name) == true && Director.SDM.TryGetAttributeValue(name, out var state)
            ? name + state.StrValue
            : name;
    }

    // These take appearance names as they are.

    public bool ShouldLoadChar(string appearanceName) =>
        !appearanceNames.TryGetValue(appearanceName, out var shown) || !characters.GetValueOrDefault(shown).Alive();

    /// <returns>True when it was loaded now; it is hidden then.</returns>
    public bool InitCharacter(string appearanceName)
    {
        if (!ShouldLoadChar(appearanceName))
            return false;
        // Its own figure may still be there while the name points to one that has gone.
        if (!characters.GetValueOrDefault(appearanceName).Alive())
            Load(appearanceName);
        appearanceNames[appearanceName] = appearanceName;
        return true;
    }

    /// <summary>Not stored. Whoever has no figure gets an empty one, so that the story goes on.</summary>
    public CharacterBase? LoadCharacter(string appearanceName)
    {
        var parent = StoryScene.CharacterParentNormal;
        if (parent is null)
            CrashlyticsHelper.Log(
                $"[CharacterStorage] LoadCharacter when `CharacterParent` is null: {Director.StoryCode}-{Director.ChapterIndex}-{appearanceName}");
        var character = CharacterBase.CreateView(Director.StoryCode, appearanceName, parent);
        if (character is null)
        {
            CrashlyticsHelper.Log("[CharacterStorage] LoadCharacter when result is null: " + appearanceName);
            character = CharacterStatic.CreateEmptyCharacter(parent, appearanceName);
        }
        character?.Object.LocalPosition = GetTempCharacterOffsetPosition();
        return character;
    }

    // These take the names of scripts.

    /// <summary>Not stored, under another parent.</summary>
    public CharacterBase? LoadCharacter(string name, SceneObject? parent)
    {
        var character = CharacterStatic.CreateView(TransAppearanceName(name), parent, Director.StoryCode);
        character?.Object.LocalPosition = GetTempCharacterOffsetPosition();
        return character;
    }

    /// <summary>Null when it isn't loaded, or can't be.</summary>
    public CharacterBase? GetCharacterByAppearanceName(string name, bool initIfNotExists) =>
        Get(TransAppearanceName(name), initIfNotExists);

    public CharacterBase? GetCharacterByAppearanceNameWithoutTrans(string appearanceName) => Get(appearanceName, initIfNotExists: true);

    /// <summary>Also true for one whose object has gone since the last cleaning.</summary>
    public bool ContainsCharacterByAppearanceName(string name) => characters.ContainsKey(TransAppearanceName(name));

    /// <summary>Whoever shows for the speaker of that name. Null when it isn't loaded.</summary>
    public CharacterBase? GetCharacterByIDName(string name) =>
        characters.GetValueOrDefault(TryGetAppearanceNameByIDName(name)) is var character && character.Alive() ? character : null;

    public string TryGetAppearanceNameByIDName(string name)
    {
        var appearanceName = TransAppearanceName(name);
        return appearanceNames.GetValueOrDefault(appearanceName, appearanceName);
    }

    public List<CharacterBase> GetAllCharacters() => [.. characters.Values.OfType<CharacterBase>().Where(static character => character.Alive())];

    /// <summary>The figure that was there goes.</summary>
    public void SetCharacterByAppearanceName(string name, CharacterBase character) => Set(TransAppearanceName(name), character);

    public void SetCharacterByIDName(string name, CharacterBase character) => Set(TryGetAppearanceNameByIDName(name), character);

    /// <summary>From now on the name shows that appearance.</summary>
    public void ChangeAppearancePointer(string name, string appearanceName)
    {
        appearanceName = TransAppearanceName(appearanceName);
        var character = Get(appearanceName, initIfNotExists: true);
        appearanceNames[TransAppearanceName(name)] = appearanceName;
        character?.Object.SetActive(false);
    }

    public void RemoveCharacterByAppearanceName(string name, CharacterBase? character)
    {
        name = TransAppearanceName(name);
        characters.Remove(name);
        appearanceNames.Remove(name);
        Destroy(character);
    }

    /// <summary>Forgets characters whose objects have gone, and the names that pointed to them.</summary>
    public void Clean()
    {
        CleanAppearanceNameToCharacterObject();
        CleanIDNameToAppearanceName();
    }

    public void CleanAppearanceNameToCharacterObject()
    {
        foreach (var (name, character) in characters)
            if (!character.Alive())
                characters.Remove(name);
    }

    public void CleanIDNameToAppearanceName()
    {
        foreach (var (name, shown) in appearanceNames)
            if (!characters.ContainsKey(shown))
                appearanceNames.Remove(name);
    }

    /// <summary>Every appearance whose name contains this one goes: all genders and states of a character.</summary>
    public void ClearCharacter(string name)
    {
        foreach (var (appearanceName, character) in characters)
            if (appearanceName.Contains(name, StringComparison.Ordinal))
                Destroy(character);
        Clean();
    }

    public void ClearAll()
    {
        foreach (var character in characters.Values)
            Destroy(character);
        characters.Clear();
        appearanceNames.Clear();
    }

    private static void Destroy(CharacterBase? character)
    {
        if (character.Alive())
            character.Object.Destroy();
    }

    private CharacterBase? Get(string appearanceName, bool initIfNotExists)
    {
        var character = characters.GetValueOrDefault(appearanceName);
        if (character.Alive())
            return character;
        if (!initIfNotExists)
            return null;
        // A name that speaks with another body keeps doing so.
        if (!InitCharacter(appearanceName))
            Load(appearanceName);
        return characters.GetValueOrDefault(appearanceName);
    }

    private void Load(string appearanceName)
    {
        var character = characters[appearanceName] = LoadCharacter(appearanceName);
        character?.Object.SetActive(false);
    }

    private void Set(string appearanceName, CharacterBase character)
    {
        if (characters.GetValueOrDefault(appearanceName) is var old && old != character)
            Destroy(old);
        characters[appearanceName] = character;
    }
}
