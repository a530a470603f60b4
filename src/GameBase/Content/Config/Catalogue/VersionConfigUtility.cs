/*
 * Compares the lowest game version that a story or chapter asks for with the version of this
 * build, and points the player to the app store when the build is too old. TryUpdateAppByChapter
 * takes the whole path for one chapter: it finds the story, checks the index, compares, and opens
 * the popup. The NeedUpdateApp overloads only compare, so their callers open the popup themselves.
 * No state is kept between calls.
 */
using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Version = Server.Models.Data.Version;

namespace Quorvel.Config;

/// <summary>Stories and chapters can need a newer version of the game.</summary>
public static class VersionConfigUtility
{
    public const string STORY_UPDATE_CONTENT = "STORY_MINVERSION_FORCEUPDATE_CONTENT";
    public const string STORY_UPDATE_TITLE = "STORY_MINVERSION_FORCEUPDATE_TITLE";
    public const string STORY_UPDATE_OK = "STORY_MINVERSION_FORCEUPDATE_OK";
    public const string STORY_UPDATE_CLOSE = "STORY_MINVERSION_FORCEUPDATE_CLOSE";
    public const string CHAPTER_UPDATE_CONTENT = "CHAPTER_MINVERSION_FORCEUPDATE_CONTENT";
    public const string CHAPTER_UPDATE_TITLE = "CHAPTER_MINVERSION_FORCEUPDATE_TITLE";
    public const string CHAPTER_UPDATE_OK = "CHAPTER_MINVERSION_FORCEUPDATE_OK";
    public const string CHAPTER_UPDATE_CLOSE = "CHAPTER_MINVERSION_FORCEUPDATE_CLOSE";

    /// <summary>
    /// Only a MinVersion strictly above the build's counts; an equal one needs no update.
    /// </summary>
    public static bool NeedUpdateApp(StoryInfoModel? StoryInfo) => IsNewer(StoryInfo?.MinVersion);

    public static bool NeedUpdateApp(ChapterInfo? ChapterInfo) => IsNewer(ChapterInfo?.MinVersion);

    /// <summary>Asks the player to update.</summary>
    /// <param name="chapter">For a chapter; otherwise for a whole story.</param>
    public static void PopUpdateAppView(bool chapter)
    {
        var view = chapter
            ? UIPopCommonWarning.CreateView(CHAPTER_UPDATE_CONTENT, CHAPTER_UPDATE_TITLE, CHAPTER_UPDATE_OK, CHAPTER_UPDATE_CLOSE, bSingleButton: false)
            : UIPopCommonWarning.CreateView(STORY_UPDATE_CONTENT, STORY_UPDATE_TITLE, STORY_UPDATE_OK, STORY_UPDATE_CLOSE, bSingleButton: false);
        view?.RegisterButton(OpenStore, null);
        view?.Open();
    }

    public static void OpenStore() => DeviceUtil.OpenStoreDetailPageWithMono(UIChiefDirector.Instance);

    /// <summary>True: the chapter can't be opened. The player knows why, unless there is no such chapter.</summary>
    public static bool TryUpdateAppByChapter(string storyCode, int chapterIndex)
    {
        // An unknown story, or one without chapters, counts as having none, so the range test
        // below then turns down any index.
        var chapters = GameConfigManager.Instance.GetStoryData(storyCode)?.Chapters ?? [];
        // Chapters count from 1 but the array from 0: of 10 chapters, 1 to 10 pass, and chapter 10
        // is chapters[9].
        if (chapterIndex < 1 || chapterIndex > chapters.Length)
        {
            LogUtil.Critical($"[{nameof(VersionConfigUtility)}] {nameof(TryUpdateAppByChapter)} Code:{storyCode} Chapter: {chapterIndex}");
            return true;
        }
        if (!NeedUpdateApp(chapters[chapterIndex - 1]))
            return false;
        PopUpdateAppView(chapter: true);
        return true;
    }

    /// <summary>What is no version demands nothing.</summary>
    private static bool IsNewer(string? minVersion) => Version.FromString(minVersion, out _) && (VersionsInfo.Version)minVersion > Build.VersionStr;
}
