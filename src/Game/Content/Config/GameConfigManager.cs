using Server.Models.Response;

namespace Quorvel.Config.Remote;

/// <summary>The catalogue of stories, as the game server sent it.</summary>
public sealed class GameConfigManager : SimpleSingleton<GameConfigManager>
{
    private StoryInfoModel[]? stories;
    private Dictionary<string, StoryInfoModel> storiesByCode = [];

    public void InitializeBaseInfo(RpServerBaseInfoModel serverBaseInfo)
    {
        stories = serverBaseInfo.Stories;
        storiesByCode = [];
        foreach (var story in stories ?? [])
            if (story?.Code is { Length: > 0 } code)
                storiesByCode[code] = story;
    }

    /// <summary>In the server's order, with those that are no longer on offer. Null before the first reply.</summary>
    public StoryInfoModel[]? GetStoryDataList() => stories;

    /// <summary>Null for a story that isn't on offer.</summary>
    public StoryInfoModel? GetStoryData(string? storyCode) =>
        !string.IsNullOrEmpty(storyCode) && storiesByCode.TryGetValue(storyCode, out var story) && story.Stacking ? story : null;

    /// <summary>The story was withdrawn. False for one that the catalogue never had.</summary>
    public bool IsStoryBan(string topic) => storiesByCode.TryGetValue(topic, out var story) && !story.Stacking;

    /// <summary>The chapters that the catalogue lists.</summary>
    public int GetTotalUpdatedChapterCount(string storyCode) => GetStoryData(storyCode)?.Chapters?.Length ?? 0;

    /// <summary>A chapter changes with some script versions only: the newest that its reader's version includes. 0 = the script without a version.</summary>
    public int GetChapterScriptVersion(string code, int chapterIndex, int curScriptVersion) => curScriptVersion == 0 ? 0
        : GetStoryData(code)?.Chapters?.FirstOrDefault(chapter => chapter?.ID == chapterIndex)?.SupportedVariants?
            .Where(version => version <= curScriptVersion).DefaultIfEmpty().Max() ?? 0;

    /// <summary>Whether a chapter can be read in the current language.</summary>
    public bool IsStorySupportCurLanguage(string storyCode, int chapter) =>
        GetStoryData(storyCode)?.Chapters?.FirstOrDefault(other => other?.ID == chapter)?.Languages?.Contains(DataEntityManager.Instance.LanguageCode.ToString()) == true;
}
