using Quorvel.CoreUtil;

namespace Quorvel.Config.Remote;

// Which chapters can be read now, and how. Chapters count from 1.
public sealed partial class GameConfigManager
{
    private static readonly Dictionary<string, ELanguageCode> LanguagesByName = Enum.GetValues<ELanguageCode>().ToDictionary(static language => language.ToString());

    public ChapterInfo? GetChapterData(string? code, int chapterIndex) =>
        Array.Find(GetStoryData(code)?.Chapters ?? [], chapter => chapter?.ID == chapterIndex);

    /// <summary>A chapter changes with some script versions only: the newest that its reader's version includes. 0 = the script without a version.</summary>
    public int GetChapterScriptVersion(string code, int chapterIndex, int curScriptVersion) => curScriptVersion == 0 ? 0
        : GetChapterData(code, chapterIndex)?.SupportedVariants?.Where(version => version >= 0 && version <= curScriptVersion).DefaultIfEmpty().Max() ?? 0;

    /// <summary>The chapters that the catalogue lists.</summary>
    public int GetTotalUpdatedChapterCount(string storyCode) => GetStoryData(storyCode)?.Chapters?.Length ?? 0;

    /// <summary>How many chapters can be read now: announced ones wait for their time.</summary>
    public int GetStoryAvailableChapterLength(string? code)
    {
        if (GetStoryData(code) is not { Chapters: { } chapters } story)
            return 0;
        var (listed, released) = (Math.Min(story.TotalChapterCount, chapters.Length), 0);
        var beforeUnreleased = listed;
        foreach (var preview in playerInfo.ChapterPreviews ?? [])
            if (preview?.Code != code)
                continue;
            else if (Upstairs.Game.IsForDevelopers || preview!.WhenAvailable < TimeUtil.MilliTimestamp)
                released = Math.Max(released, preview!.ChapterEnd);
            else
                beforeUnreleased = Math.Min(beforeUnreleased, preview.ChapterStart - 1);
        return Math.Min(released >= 1 && released <= listed ? released : listed, beforeUnreleased);
    }

    /// <summary>What comes out this week, which begins on Monday, 0:00 UTC.</summary>
    public List<ContentPreviewModel> GeContentPreviewList()
    {
        var today = TimeUtil.UtcNow.Date;
        var monday = today.AddDays(-(((int)today.DayOfWeek + 6) % 7));
        var (start, end) = (TimeUtil.GetMillisecondsFromEpoch(monday), TimeUtil.GetMillisecondsFromEpoch(monday.AddDays(7)));
        return [.. (playerInfo.ChapterPreviews ?? []).Where(preview => preview?.WhenAvailable > start && preview.WhenAvailable < end)];
    }

    public bool IsStoryFinish(string? code) => IsStoryFinish(GetStoryData(code));

    /// <summary>Read to its last chapter, and no more are to come.</summary>
    public bool IsStoryFinish(StoryInfoModel? story) =>
        story is { Updating: false } && Upstairs.Game.GetStoryBrief(story.Code) is { } brief && brief.CurChapterIndex > (story.Chapters?.Length ?? 0);

    /// <param name="chapterIndex">Beyond the last chapter that can be read it counts as that chapter.</param>
    public List<ELanguageCode> GetChapterSupportLanguageCodes(string? code, int chapterIndex)
    {
        var length = GetStoryAvailableChapterLength(code);
        var chapter = length == 0 ? 1 : Math.Min(chapterIndex, length);
        var languages = new List<ELanguageCode>();
        foreach (var name in GetChapterData(code, chapter)?.Languages ?? [])
            if (LanguagesByName.TryGetValue(name, out var language))
                languages.Add(language);
            else
                LogUtil.Error("Language {0} not illegal! {1}-{2}", name, code, chapter);
        return languages;
    }

    /// <summary>Whether a chapter can be read in the current language.</summary>
    public bool IsStorySupportCurLanguage(string? storyCode, int chapter) =>
        GetChapterSupportLanguageCodes(storyCode, chapter).Contains(DataEntityManager.Instance.LanguageCode);

    /// <summary>The last chapter up to which the whole story is in the language; 0 when it doesn't even begin in it.</summary>
    public int GetStoryLanguageSupportChapters(string? code, ELanguageCode language) => (GetStoryData(code)?.Chapters ?? [])
        .TakeWhile(chapter => chapter?.Languages?.Contains(language.ToString()) == true).Select(static chapter => chapter.ID).Append(0).Max();
}
