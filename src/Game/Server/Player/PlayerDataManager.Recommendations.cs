using Quorvel.Config.Remote;

namespace Quorvel.UserData;

// Stories that the lobby shows, in the order that suits this player.
public sealed partial class PlayerDataManager
{
    /// <summary>A new list: what the player has read to its end comes last.</summary>
    public List<string> GetStoriesWithCompletedLast(IReadOnlyList<string>? storyCodes)
    {
        if (storyCodes is null)
            return [];
        return IsValid() ? [.. storyCodes.OrderBy(HasCompletedStory)] : [.. storyCodes];
    }

    /// <param name="maxCount">More are left out.</param>
    public List<string> GetCarouselStoriesForDisplay(IReadOnlyList<string>? carouselStories, int maxCount)
    {
        if (!IsValid())
            ReportCarouselDisplayIssue("GetCarouselStoriesForDisplay called before PlayerDataManager.Init(); skipping finished-story reorder.");
        if (maxCount < 0)
            ReportCarouselDisplayIssue($"GetCarouselStoriesForDisplay received a negative maxCount ({maxCount}); clamping to 0.");
        return [.. GetStoriesWithCompletedLast(carouselStories).Take(maxCount)];
    }

    private static void ReportCarouselDisplayIssue(string issue) => CrashlyticsUtility.LogHandledError("[GetCarouselStoriesForDisplay] " + issue, "no stacktrace");

    /// <summary>What to read after a story: the like, or something quite different. New ones come first; null when there is none.</summary>
    public List<string>? GetRecommendedStories(string storyCode, bool isSimilar)
    {
        var catalogue = GameConfigManager.Instance;
        if (catalogue.GetStoryData(storyCode) is not { } story)
            return null;
        var open = ((isSimilar ? story.SimilarStories : story.DissimilarStories) ?? [])
            .Where(code => IsOffered(catalogue.GetStoryData(code))
                && (GetStoryBrief(code) is not { } brief || brief.CurChapterIndex < catalogue.GetStoryAvailableChapterLength(code)));
        return open.OrderBy(HasReadStory).ToList() is { Count: > 0 } found ? found : null;
    }

    /// <summary>The story to go on with: the last one, else the first that is recommended or listed. Null when there is none.</summary>
    public string? GetFixedLastStory()
    {
        var catalogue = GameConfigManager.Instance;
        if (IsOffered(catalogue.GetStoryData(LastStory)))
            return LastStory;
        var candidates = catalogue.GetRecommendedStoryCodes() is { Count: > 0 } recommended ? recommended : catalogue.GetAllStoryCodes();
        return candidates.Find(code => IsOffered(catalogue.GetStoryData(code)));
    }

    /// <summary>Counted from 1, the latest first; -1 for a story that was never entered or is no longer on offer.</summary>
    public int GetVisitedStoryIndex(string? code) => code is not null && VisitedStories.IndexOf(code) is >= 0 and var index ? index + 1 : -1;

    /// <summary>The story is there, and the player wants to see stories for adults if it is one.</summary>
    private static bool IsOffered(StoryInfoModel? story) => story is { AdultContent: false } || (story is not null && UserDataManager.Instance.IsAdultContentOn);
}
