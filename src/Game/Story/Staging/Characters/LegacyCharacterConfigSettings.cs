/// <summary>Which figures are still kept the older way, and the way to the catalogue of any.</summary>
public sealed class LegacyCharacterConfigSettings : EngineObject
{
    [Field] public List<StoryCharacterConfigs> CharacterConfigsList = [];

    public static LegacyCharacterConfigSettings? Instance =>
        ResourcesAsset.Load<LegacyCharacterConfigSettings>("Stories/CharacterConfig/LegacyCharacterConfigSettings");

    /// <summary>Null when the character has none.</summary>
    public static CharacterComponents? LoadComponents(string code, string charName)
    {
        var name = StoryDirector.Instance.SDM.GetGenderCharacterName(charName);
        var path = ResourcesRoute.CharConfig(code, name);
        if (Instance?.HasLegacyConfig(code, $"{code}_{name}") != true)
            return ResourcesAsset.Load<CharacterComponents>(path);
        var config = ResourcesAsset.Load<CharacterConfig>(path);
        config?.FulfillComponents();
        return config?.Components;
    }

    public bool HasLegacyConfig(string code, string configName) =>
        CharacterConfigsList.Find(story => story.Code == code)?.Configs.Contains(configName) ?? false;
}

public sealed class StoryCharacterConfigs
{
    [Field] public string Code = "";
    [Field] public List<string> Configs = [];
}
