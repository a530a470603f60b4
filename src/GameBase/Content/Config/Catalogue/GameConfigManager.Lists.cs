using Server.Models.Response;

namespace Quorvel.Config.Remote;

// What the lobby shows. Every answer is a list of its own.
public sealed partial class GameConfigManager
{
    private const int CarouselDisplayCount = 5;

    /// <summary>The order in which the lobby shows them stays until it is built anew, whatever is read meanwhile.</summary>
    private List<string>? carouselStories;

    /// <summary>Stacked or not.</summary>
    public List<StoryInfoModel> GetRecommendedStories() => [.. GetStoryDataList().Where(static story => story.Recommend > 0).OrderBy(static story => story.Recommend)];

    public List<string> GetRecommendedStoryCodes() => [.. GetRecommendedStories().Select(static story => story.Code!)];

    /// <param name="newbieTag">A taste that a new player can pick.</param>
    public List<NewbieRecommendStoryModel> GetNewUserRecommendedStories(string? newbieTag)
    {
        if (string.IsNullOrEmpty(newbieTag) || playerInfo.NewbieRecommendGroups is not { } groups)
            return [];
        if (groups.Find(group => group?.NewbieTag == newbieTag) is { } group)
            return [.. group.Stories ?? []];
        ReportError($"Can not find newbie recommends for tag {newbieTag}! {Build.Version}");
        return [];
    }

    /// <summary>Of all tastes, each once, stacked or not.</summary>
    public List<string> GetAllNewUserRecommendedStoryCodes()
    {
        var stories = (playerInfo.NewbieRecommendGroups ?? []).SelectMany(static group => group?.Stories ?? []);
        return [.. stories.Select(static story => story?.Code ?? "").Where(static code => code.Length > 0).Distinct()];
    }

    public List<string> GetNewbieRecommendTags() =>
        [.. (playerInfo.NewbieRecommendGroups ?? []).Select(static group => group?.NewbieTag ?? "").Where(static tag => tag.Length > 0).Distinct()];

    public List<string> GetPromotingTags() => [.. playerInfo.PromotingTags ?? []];

    /// <summary>Null for an unknown category.</summary>
    public List<string>? GetSpecialRecommendStories(string category) =>
        playerInfo.SpecialRecommendStories?.GetValueOrDefault(category) is { } codes ? FilterStacking(codes) : null;

    /// <summary>What the player has read to its end comes last. Null for an unknown category.</summary>
    public List<string>? GetSpecialRecommendStoriesForDisplay(string category) =>
        GetSpecialRecommendStories(category) is { } codes ? Upstairs.Game.GetStoriesWithCompletedLast(codes) : null;

    public List<string> GetCarouselStories()
    {
        if (carouselStories is not null)
            return [.. carouselStories];
        if (playerInfo.CarouselStories is null)
            ReportError("[GetCarouselStories] _carouselStories is null; server config may be missing CarouselStories.");
        var count = playerInfo.CarouselDisplayCount < 1 ? CarouselDisplayCount : playerInfo.CarouselDisplayCount;
        var shown = Upstairs.Game.GetCarouselStoriesForDisplay(FilterStacking(playerInfo.CarouselStories), count);
        // Before the login nobody knows what has been read.
        if (Upstairs.Game.KnowsPlayer)
            carouselStories = shown;
        return [.. shown];
    }

    public void ResetCarouselCache() => carouselStories = null;

    public List<TopChartItem>? GetAllTimePopularTopCharts() => FilterStackingTopCharts(playerInfo.AllTimePopularTopCharts);

    public List<TopChartItem>? GetMonthTrendingTopCharts() => FilterStackingTopCharts(playerInfo.MonthTrendingTopCharts);

    public List<TopChartItem>? FilterStackingTopCharts(List<TopChartItem>? topCharts) =>
        topCharts is null ? null : [.. topCharts.Where(item => IsStacking(item?.Code))];

    private static void ReportError(string message)
    {
        LogUtil.Error(message);
        Upstairs.Game.ReportFault(message, "no stacktrace");
    }
}
