/*
 * Builds the logical paths under which content is looked up, from story codes, names, themes and
 * numbers. Nothing here loads an asset or checks that it exists; the result is text for a loader
 * such as ResourcesAsset. AssetManifest keeps its assets under their exact path, case included, so
 * a changed letter or slash here makes a lookup miss unless the content changes with it. The
 * private helpers at the end supply the optional pieces (language, draft, script version, pad) and
 * give an empty text for the usual case, so that the usual path carries no mark.
 */
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Quorvel.Config;

/// <summary>Where assets stand.</summary>
public static class ResourcesRoute
{
    public const string CardsConfig = "Cards/CardsConfig";

    /// <summary>
    /// The ending is part of the logical path: "S001" gives "Stories/StoryConfig/S001.config".
    /// </summary>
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

    /// <param name="scriptVersion">0 = the script without a version.</param>
    public static string StoryScript(string code, int index, int scriptVersion) => scriptVersion == 0
        ? $"Stories/StoryScripts/Raw/{code}/{code}.{index}.fablet"
        : $"Stories/StoryScripts/Raw/{code}/{code}.{index}.{scriptVersion}.fablet";

    /// <summary>
    /// The code stands in the file name, not in a folder of its own:
    /// "Config/Chapters/ChapterInfo_S001".
    /// </summary>
    public static string ChapterInfo(string code) => $"Config/Chapters/ChapterInfo_{code}";

    public static string GeneralBGM(string audioName) => $"Audio/General/{audioName}";

    public static string PeripheralBGM(string audioName) => $"Audio/Peripheral/{audioName}";

    /// <summary>
    /// The same folder as GeneralBGM, so music and a sound effect with the same name would be one
    /// asset.
    /// </summary>
    public static string GeneralSFX(string audioName) => $"Audio/General/{audioName}";

    public static string StoryBGM(string code, string audioName) => $"Audio/{code}/{audioName}";

    /// <summary>
    /// Gives the same path as StoryBGM for the same arguments; a story's music and effects share
    /// one set of names.
    /// </summary>
    public static string StorySFX(string code, string audioName) => $"Audio/{code}/{audioName}";

    public static string BonusPackIcon(string name) => $"BonusPackIcon/{name}";

    public static string StoryScene(string code, string sceneName) => $"Scenes/{code}/{sceneName}";

    /// <param name="kind">"Scene" or "Screen": the same name can stand in both.</param>
    public static string StorySceneOrScreenVFX(string code, string kind, string effectName) => $"VFX/{kind}/{code}/{effectName}";

    /// <summary>
    /// StoryCharacterStateVFX uses "Common" where the code stands here, so a story with that code
    /// would share its folder.
    /// </summary>
    public static string StoryCharacterVFX(string code, string effectName) => $"VFX/Char/{code}/{effectName}";

    /// <summary>An effect for characters of all stories.</summary>
    public static string StoryCharacterStateVFX(string name) => $"VFX/Char/Common/{name}";

    public static string StoryCG(string code, string clipName) => $"VFX/CG/{code}/{clipName}";

    public static string AnimBackground(string code, string backgroundName) => $"VFX/AnimBackground/{code}/{backgroundName}";

    /// <summary>A figure's catalogue.</summary>
    /// <param name="charName">With the chosen gender, where there is one to choose.</param>
    public static string CharConfig(string code, string charName) => $"Stories/CharacterConfig/{code}/{code}_{charName}.cfg";

    /// <param name="configName">"S001_Bob" or "S001_Bob_Young". What follows is left out.</param>
    public static string CharConfig(string configName)
    {
        // "S001_Bob_Young_Smile" splits into four parts: the first is the code, the next two are
        // joined again to "Bob_Young", and "Smile" is dropped.
        var parts = configName.Split('_');
        // The other overload puts the code back in front, giving
        // "Stories/CharacterConfig/S001/S001_Bob_Young.cfg". A name without an underscore doesn't
        // throw: "S001" leaves the character empty and gives "S001_.cfg" in the same folder.
        return CharConfig(parts[0], string.Join('_', parts.Skip(1).Take(2)));
    }

    /// <summary>
    /// Lies directly in the story's sprite folder, beside the atlas folders that CharSprite goes
    /// into.
    /// </summary>
    public static string SpriteManifestFile(string code, string fileName) => $"Stories/Sprites/{code}/{fileName}.manifest";

    /// <summary>A piece of a figure.</summary>
    /// <param name="atlasName">Begins with the story's code, as "S001_Anna".</param>
    public static string CharSprite(string atlasName, string spriteName) => $"Stories/Sprites/{atlasName.Split('_')[0]}/{atlasName}/{spriteName}";

    /// <summary>A character that is animated as a whole.</summary>
    public static string StatefulCharacter(string code, string charName) => $"Stories/StatefulChars/{code}/{code}_{charName}";

    /// <summary>
    /// A fixed folder within the story's sprites, where CharSprite has the atlas name. An atlas
    /// name carries the code in front, so "S001_Anna" and "ChatAvatar" stay apart.
    /// </summary>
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

    /// <summary>
    /// Pass the bare name, since "UI" and the theme are added here: theme "Dark" and name "Map"
    /// give "UI/Widgets/Stories/Dark/ComponentDisplay/UIMap_Dark".
    /// </summary>
    public static string ComponentDisplayOperationModule(string theme, string name) => $"UI/Widgets/Stories/{theme}/ComponentDisplay/UI{name}_{theme}";

    /// <summary>
    /// Goes by story, not by theme as the operation module does, and takes the name as it stands.
    /// </summary>
    public static string ComponentDisplayDisplayModule(string code, string name) => $"Stories/ComponentDisplay/{code}/{name}";

    /// <summary>
    /// The code is both folder and prefix, so the name comes without it: "S001" and "Board" give
    /// "Stories/Prefab/S001/S001_Board".
    /// </summary>
    public static string IdeaBoard(string code, string name) => $"Stories/Prefab/{code}/{code}_{name}";

    public static string StoryItems(string code, string name) => $"Stories/Items/{code}/{name}";

    public static string PlayerIcon(string code, string name) => $"Icons/{code}/{name}";

    public static string ChatImage(string code, string name) => $"VFX/ChatImage/{code}/{name}";

    public static string InventoryItemSprite(string code, string spriteName) => $"Stories/Sprites/{code}/InventoryItem/{spriteName}";

    /// <summary>
    /// A null name counts as empty text, so the path then ends in a slash instead of the call
    /// failing.
    /// </summary>
    public static string IntimacyProgressAvatar(string code, string? spriteName) => $"Stories/Sprites/{code}/IntimacyProgressAvatar/{spriteName}";

    public static string MiniGameSprite(string code, string spriteName) => $"Stories/Sprites/{code}/MiniGame/{spriteName}";

    // Atlases

    public static string UIAtlas(string atlasName) => $"UI/TextureAtlas/TA_{atlasName}@{SpriteAtlasProxy.UIAtlasSuffix}";

    /// <param name="fullAtlasName">With its prefix, as "TA_Anna".</param>
    public static string CharAtlas(string code, string fullAtlasName) => $"Stories/TextureAtlas/{code}/{fullAtlasName}@{SpriteAtlasProxy.CharAtlasSuffix}";

    /// <summary>
    /// Joins prefix and name for the overload above: "Anna" with "TA" becomes "TA_Anna". The number
    /// of arguments picks the overload, so a full name passed here would get a second prefix.
    /// </summary>
    public static string CharAtlas(string code, string atlasName, string prefix) => CharAtlas(code, $"{prefix}_{atlasName}");

    /// <summary>
    /// "MiniGame" comes before the code here, but after it in MiniGameSprite. "TA_" is added, so
    /// pass the name without it; the suffix is that of character atlases, not of UI ones.
    /// </summary>
    public static string MiniGameAtlas(string code, string atlasName) => $"Stories/TextureAtlas/MiniGame/{code}/TA_{atlasName}@{SpriteAtlasProxy.CharAtlasSuffix}";

    // Cards

    public static string CardDefault => "Cards/Default/NormalDefault";

    public static string CardBlurDefault => "Cards/Default/NormalBlurDefault";

    public static string ChartDefault => "Cards/Default/ChartDefault";

    public static string CategoryDefault => "Cards/Default/CategoryDefault";

    public static string PosterDefault => "Cards/Default/PosterDefault";

    public static string RecommendDefault => "Cards/Default/RecommendDefault";

    /// <summary>
    /// On a pad this is "CarouselPadDefault", otherwise "CarouselDefault", in step with the folders
    /// of StoryCarouselCards. The other defaults have no pad form.
    /// </summary>
    public static string CarouselDefault => $"Cards/Default/Carousel{Pad}Default";

    /// <summary>
    /// Asked anew at each use, not stored, so the path follows what ScreenUtil says at that moment.
    /// </summary>
    private static string Pad => ScreenUtil.isPad() ? "Pad" : "";

    /// <param name="caseId">Which of several drafts; 0 is the usual one.</param>
    public static string StoryCards(string code, ELanguageCode language, int caseId) => $"Cards/Normal/{Language(language)}{code}{Case(caseId)}";

    /// <summary>
    /// Pad joins the folder's name without a slash, while the language is a folder below it.
    /// English with draft 2 on a pad gives "Cards/CarouselPad/S001_2".
    /// </summary>
    public static string StoryCarouselCards(string code, ELanguageCode language, int caseId) => $"Cards/Carousel{Pad}/{Language(language)}{code}{Case(caseId)}";

    /// <summary>
    /// Takes no language, unlike the normal and carousel cards: one picture serves all languages,
    /// and only the draft can vary it.
    /// </summary>
    public static string StoryBlurCards(string code, int caseId) => $"Cards/NormalBlur/{code}{Case(caseId)}";

    public static string StoryChartCards(string code, int caseId) => $"Cards/Chart/{code}{Case(caseId)}";

    public static string StoryPosters(string code, int caseId) => $"Cards/Poster/{code}{Case(caseId)}";

    public static string StoryRecommends(string code, int caseId) => $"Cards/Recommend/{code}{Case(caseId)}";

    /// <summary>
    /// Goes by tag, not by story, and has neither language nor drafts.
    /// </summary>
    public static string CategoryCards(string tagId) => $"Cards/Category/{tagId}";

    // The player's own picture

    /// <param name="modelIndex">Of the figure that wears it.</param>
    public static string UserImageThumbnails(string itemName, UserImagePart part, int modelIndex) => part == UserImagePart.Background
        ? $"UserImage/Background_Thumbnail/{itemName}"
        : $"UserImage/Model_{modelIndex}_Thumbnail/{GetModelExtensionPath(part)}/{itemName}";

    /// <summary>The folder of a part in its figure's; empty for what no figure wears.</summary>
    public static string GetModelExtensionPath(UserImagePart part) => part switch
    {
        UserImagePart.AppearanceFace => "Appearance/Face",
        UserImagePart.AppearanceHair => "Appearance/Hair",
        UserImagePart.AppearanceBody => "Appearance/Body",
        UserImagePart.Outfit => "Outfit",
        UserImagePart.AccessoryHead => "Accessory/Head",
        UserImagePart.AccessoryFace => "Accessory/Face",
        UserImagePart.AccessoryNeck => "Accessory/Neck",
        UserImagePart.AccessoryHand => "Accessory/Hand",
        _ => "",
    };

    /// <summary>
    /// Lies in the folder that UserImageThumbnails uses for backgrounds; only the ending "_circle"
    /// keeps the two pictures of one background apart.
    /// </summary>
    public static string UserImageBackgroundThumbnailCircles(string name) => $"UserImage/Background_Thumbnail/{name}_circle";

    public static string UserImageActivityIcon(string name) => $"UserImage/ActivityIcon/{name}";

    /// <summary>
    /// The background itself; its small pictures lie in "Background_Thumbnail" under the same
    /// parent.
    /// </summary>
    public static string UserImageScene(string sceneName) => $"UserImage/Background/{sceneName}";

    /// <summary>
    /// The model's name is both folder and file: "Model_1" gives "UserImage/Model_1/Model_1.cfg".
    /// </summary>
    public static string UserImageCharConfig(string modelName) => $"UserImage/{modelName}/{modelName}.cfg";

    /// <summary>
    /// English content lies directly in the card folder, other languages in a folder named after
    /// the enum member, so renaming a member changes the paths. The slash belongs to this piece; in
    /// the callers' patterns it would leave a double slash for English.
    /// </summary>
    private static string Language(ELanguageCode language) => language == ELanguageCode.En ? "" : $"{language}/";

    /// <summary>
    /// Draft 3 gives "_3"; zero and negative numbers give nothing and so lead to the usual card.
    /// </summary>
    private static string Case(int caseId) => caseId > 0 ? $"_{caseId}" : "";

    /// <summary>
    /// Only 0 means no version; a negative number would be written out, unlike in Case. The
    /// underscore comes behind the number because the code follows: version 12 of chapter 3 of
    /// "S001" ends in "Localization_12_S0013", and version 0 in "Localization_S0013". Code and
    /// chapter have nothing between them.
    /// </summary>
    private static string Version(int scriptVersion) => scriptVersion == 0 ? "" : $"{scriptVersion}_";
}
