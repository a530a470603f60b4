using System.Runtime.CompilerServices;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.Scene;

namespace Quorvel.Config;

public sealed partial class DataEntityManager
{
    private readonly Dictionary<string, EntityLocalization.Data> localizeOthersDict = [];

    /// <summary>Of the chapter being read; null until the first one.</summary>
    private Dictionary<string, EntityLocalization.Data>? localizeChapterDict;

    /// <summary>Of the story being read, for all its chapters; null until the first one.</summary>
    private Dictionary<string, EntityLocalization.Data>? localizeItemDict;

    private bool isDebugStory;

    public List<string> MaskWords { get; } = [];

    /// <summary>The player's choice, else the device's language, else English. What is found is kept as the choice.</summary>
    public ELanguageCode LanguageCode
    {
        get
        {
            var saved = Upstairs.Game.Language;
            if (!IsLanguage(saved))
            {
                saved = GetSupportLanguageCodeBasePlatform() is var device && IsLanguage(device) ? device : ELanguageCode.En;
                Upstairs.Game.Language = saved;
            }
            return saved;
        }
    }

    /// <summary>The device's language; unknown when the game doesn't offer it.</summary>
    public ELanguageCode GetSupportLanguageCodeBasePlatform()
    {
        var device = PlatformUtil.GetLanguageCode() switch
        {
            ['e', 'n', ..] => ELanguageCode.En,
            ['f', 'r', ..] => ELanguageCode.Fr,
            ['d', 'e', ..] => ELanguageCode.De,
            ['r', 'u', ..] => ELanguageCode.Ru,
            ['e', 's', ..] => ELanguageCode.Es,
            ['p', 't', ..] => ELanguageCode.Pt,
            ['i', 't', ..] => ELanguageCode.It,
            ['n', 'l', ..] => ELanguageCode.Nl,
            ['s', 'v', ..] => ELanguageCode.Sv,
            ['n', 'o' or 'b' or 'n', ..] => ELanguageCode.Nb,
            ['d', 'a', ..] => ELanguageCode.Da,
            _ => ELanguageCode.Unknown,
        };
        return FontSetting.Current.SupportLanguages.Contains(device) ? device : ELanguageCode.Unknown;
    }

    /// <param name="targetLanguage">Unknown: the current one.</param>
    /// <returns>The id itself when no row has it.</returns>
    public string TranslateText(string? localizeId, ELanguageCode targetLanguage = ELanguageCode.Unknown) =>
        Translate(nameof(TranslateText), localizeOthersDict, localizeId, IsLanguage(targetLanguage) ? targetLanguage : LanguageCode);

    /// <summary>Names and descriptions of the things in the story being read.</summary>
    public string TranslateItemText(string? localizeId, ELanguageCode targetLanguage = ELanguageCode.Unknown)
    {
        if (localizeItemDict is null && !string.IsNullOrEmpty(localizeId) && Upstairs.Game.Scene == ESceneType.Story)
            EnterStory(Upstairs.Game.OpenChapter.Story);
        return Translate(nameof(TranslateItemText), localizeItemDict, localizeId, IsLanguage(targetLanguage) ? targetLanguage : LanguageCode);
    }

    /// <summary>Texts of the chapter being read, in English where it isn't translated into the current language.</summary>
    public string TranslateStoryText(string? localizeId, ELanguageCode targetLanguage = ELanguageCode.Unknown)
    {
        if (isDebugStory)
            return localizeId ?? "";
        var language = IsLanguage(targetLanguage) ? targetLanguage : GetStoryLanguageCodeBaseSystemLanguage();
        return Translate(nameof(TranslateStoryText), localizeChapterDict, localizeId, language);
    }

    /// <summary>An interface text in every language that has it, for searches. Null for an empty id.</summary>
    public List<string>? GetAllTranslateText(string? localizeId)
    {
        if (string.IsNullOrEmpty(localizeId))
        {
            Log.Error("TranslateText with empty localizeId!");
            return null;
        }
        if (localizeOthersDict.TryGetValue(localizeId, out var row))
            return [.. row.AllTexts];
        Log.Error($"TranslateText with localizeId({localizeId}) NOT FOUND!");
        return [localizeId];
    }

    /// <summary>Loads the texts that all chapters of a story share.</summary>
    public void EnterStory(string storyCode) =>
        localizeItemDict = Index(Load<EntityLocalization>(ResourcesRoute.StoryLocalization(storyCode, 0, 0)).DataList, static row => row.ID);

    /// <summary>Loads a chapter's texts. When they are missing, those of the chapter before stay.</summary>
    public void SwitchChapter(string storyCode, int chapterIndex, int scriptVersion)
    {
        var path = ResourcesRoute.StoryLocalization(storyCode, chapterIndex, scriptVersion);
        if (ResourcesAsset.Load<EntityLocalization>(path) is { } table)
            localizeChapterDict = Index(table.DataList, static row => row.ID);
        else
            Upstairs.Game.ReportFault($"Load EntityLocalization Error : {storyCode}_{chapterIndex}", path);
    }

    /// <summary>Shows a story's texts as their ids.</summary>
    public void EnableDebugStory(bool enabled) => isDebugStory = enabled;

    /// <summary>One for each masked word, which may be a pattern itself. Each finds runs of its word, whatever their capitals.</summary>
    public IEnumerable<string> MaskWordPatterns => MaskWords.Select(static word => $"(((?i){word})+)");

    /// <summary>All patterns as one. Without masked words the text is empty, and an empty pattern would be found everywhere.</summary>
    public string GetMaskWordFormat() => string.Join('|', MaskWordPatterns);

    private ELanguageCode GetStoryLanguageCodeBaseSystemLanguage() =>
        GameConfigManager.Instance.IsStorySupportCurLanguage(Upstairs.Game.OpenChapter.Story, Upstairs.Game.OpenChapter.Index)
            ? LanguageCode : FontSetting.Current._defaultLanguageCode;

    private static bool IsLanguage(ELanguageCode code) => code is >= ELanguageCode.En and <= ELanguageCode.Da;

    private static string Translate(string operation, Dictionary<string, EntityLocalization.Data>? texts, string? id, ELanguageCode language,
        [CallerArgumentExpression(nameof(texts))] string name = "")
    {
        if (string.IsNullOrEmpty(id))
        {
            Log.Error($"{operation} with empty localizeId!");
            return "";
        }
        if (texts?.TryGetValue(id, out var row) == true)
            return GetTextWithCode(row, language);
        Log.Error(texts is null ? $"{operation}: Empty Localization Dict ({name})!" : $"{operation} with localizeId({id}) NOT FOUND!");
        return id;
    }

    private static string GetTextWithCode(EntityLocalization.Data row, ELanguageCode language)
    {
        var text = language switch
        {
            ELanguageCode.Hans => row.Hans,
            ELanguageCode.Hant => row.Hant,
            ELanguageCode.Fr => row.Fr,
            ELanguageCode.De => row.De,
            ELanguageCode.Ru => row.Ru,
            ELanguageCode.Es => row.L1,
            ELanguageCode.Pt => row.L2,
            ELanguageCode.It => row.L3,
            ELanguageCode.Nl => row.L4,
            ELanguageCode.Sv => row.L5,
            ELanguageCode.Nb => row.Nb,
            ELanguageCode.Da => row.Da,
            _ => row.En,
        };
        return string.IsNullOrEmpty(text) ? row.En : text;
    }

    private void LoadTexts()
    {
        localizeOthersDict.Clear();
        AddTexts("Config/LocalizationOthers/Localization_Others");
        AddTexts("Config/LocalizationQuestionnaire/Localization_Questionnaire");
        AddTexts("Config/LocalizationFeedback/Localization_Feedback");
        MaskWords.Clear();
        MaskWords.AddRange(Load<EntityMaskWords>("Config/MaskWords/MaskWords").DataList.Select(static row => row.Word).Where(static word => word.Length > 0).Distinct());
    }

    /// <summary>A later table's text takes the place of an earlier one with its id.</summary>
    private void AddTexts(string path)
    {
        foreach (var row in Load<EntityLocalization>(path).DataList)
            localizeOthersDict[row.ID] = row;
    }
}
