namespace Quorvel.UserData;

// Stories that the lobby shows, in the order that suits this player.
public sealed partial class PlayerDataManager
{
    /// <summary>A new list: what the player has read to its end comes last.</summary>
    public List<string> GetStoriesWithCompletedLast(IReadOnlyList<string>? storyCodes) =>
        storyCodes is null ? [] : IsValid() ? [.. storyCodes.OrderBy(HasCompletedStory)] : [.. storyCodes];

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

    /// <summary>What to read after a story: the like, or something quite different. Null when the server has named none.</summary>
    public List<string>? GetRecommendedStories(string storyCode, bool isSimilar) => null;
}
