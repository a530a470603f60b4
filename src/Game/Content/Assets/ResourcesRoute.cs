namespace Quorvel.Config;

/// <summary>Where assets stand.</summary>
public static class ResourcesRoute
{
    public const string CardsConfig = "Cards/CardsConfig";

    public static string StoryConfig(string storyCode) => $"Stories/StoryConfig/{storyCode}.config";

    /// <param name="scriptVersion">0 = the script without a version.</param>
    public static string StoryMinScript(string code, int index, int scriptVersion) => scriptVersion == 0
        ? $"Stories/StoryScripts/{code}/{code}.{index}.min.fablet"
        : $"Stories/StoryScripts/{code}/{code}.{index}.{scriptVersion}.min.fablet";

    /// <param name="chapterIndex">0 = what all chapters share.</param>
    /// <param name="scriptVersion">0 = the script without a version.</param>
    public static string StoryLocalization(string code, int chapterIndex, int scriptVersion) =>
        $"Config/Localization{code}/Localization_{Version(scriptVersion)}{code}{chapterIndex}";

    /// <summary>What must be there before a chapter opens.</summary>
    public static string ResourceList(string code, int chapterIndex, int scriptVersion) =>
        $"Config/ResourceList{code}/ResourceList_{Version(scriptVersion)}{code}{chapterIndex}";

    public static string BonusPackIcon(string name) => $"BonusPackIcon/{name}";

    public static string StoryScene(string code, string sceneName) => $"Scenes/{code}/{sceneName}";

    /// <param name="kind">"Scene" or "Screen": the same name can stand in both.</param>
    public static string StorySceneOrScreenVFX(string code, string kind, string effectName) => $"VFX/{kind}/{code}/{effectName}";

    public static string StoryCharacterVFX(string code, string effectName) => $"VFX/Char/{code}/{effectName}";

    /// <summary>An effect for characters of all stories.</summary>
    public static string StoryCharacterStateVFX(string name) => $"VFX/Char/Common/{name}";

    public static string StoryCG(string code, string clipName) => $"VFX/CG/{code}/{clipName}";

    public static string AnimBackground(string code, string backgroundName) => $"VFX/AnimBackground/{code}/{backgroundName}";

    /// <summary>A figure's catalogue.</summary>
    /// <param name="charName">With the chosen gender, where there is one to choose.</param>
    public static string CharConfig(string code, string charName) => $"Stories/CharacterConfig/{code}/{code}_{charName}.cfg";

    /// <param name="folder">Of all pieces of the figure.</param>
    public static string CharacterSprite(string code, string folder, string spriteName) => $"Stories/Sprites/{code}/{folder}/{spriteName}";

    /// <summary>A character that is animated as a whole.</summary>
    public static string StatefulCharacter(string code, string charName) => $"Stories/StatefulChars/{code}/{code}_{charName}";

    public static string ChatAvatarSprite(string code, string avatarName) => $"Stories/Sprites/{code}/ChatAvatar/{avatarName}";

    /// <summary>Of a special attribute, beside the options that speak of it.</summary>
    public static string AttributeIconSprite(string code, string spriteName) => $"Stories/Sprites/{code}/AttributeIcon/{spriteName}";

    /// <summary>Beside the notice that an attribute has changed.</summary>
    public static string AttributeIcon(string iconName, string theme) => $"Stories/Sprites/Common/AttributeIcons/{iconName}_{theme}";

    public static string CharPoster(string code, string spriteName) => $"Stories/CharacterPoster/{code}/{spriteName}";

    /// <summary>A widget that each theme draws its own way.</summary>
    public static string UIWidget(string theme, string name) => $"UI/Widgets/Stories/{theme}/{name}_{theme}";

    /// <summary>A widget that looks the same in every theme.</summary>
    public static string UIWidget(string name) => $"UI/Widgets/Stories/Common/{name}";

    /// <summary>A view at the end of a chapter.</summary>
    public static string UICompletionWidget(string theme, string name) => $"UI/Widgets/Stories/{theme}/Completion/{name}_{theme}";

    private static string Version(int scriptVersion) => scriptVersion == 0 ? "" : $"{scriptVersion}_";
}
