using System.Diagnostics.CodeAnalysis;
using Quorvel.CoreUtil;
using Server.Models.Response;

namespace Quorvel.Config.Remote;

/// <summary>
/// The catalogue of stories, as the game server sent it: stories and tags before the login, the rest after it. Its records are shared;
/// nobody changes them. Unless they say otherwise, questions are answered for stories that this player may see ("stacked" ones).
/// </summary>
public sealed partial class GameConfigManager : SimpleSingleton<GameConfigManager>
{
    private readonly Dictionary<string, StoryInfoModel> storiesByCode = [];
    private readonly Dictionary<string, List<StoryInfoModel>> seriesById = [];
    private readonly Dictionary<string, TagModel> tagsById = [];
    private readonly Dictionary<string, TypeModel> typesByName = [];

    /// <summary>Kept for the whole run.</summary>
    private RpServerBaseInfoModel? serverBaseInfo;

    /// <summary>What the lists for the player come from: nothing before the login.</summary>
    private RpServerBaseInfoModel playerInfo = new();

    private StoryInfoModel[]? stories;

    static GameConfigManager() => SimpleSingletons.Add(static () => IsInAllowList = false);

    /// <summary>Only then does the game ask the server for instructions.</summary>
    public static bool IsInAllowList { get; set; }

    /// <summary>The search must read the catalogue anew.</summary>
    public bool IsSearchBookIndexDirty { get; private set; } = true;

    private static StoryStackingResolver Resolver => StoryStackingResolver.Instance;

    public void MarkSearchBookIndexDirty() => IsSearchBookIndexDirty = true;

    public void ClearSearchBookIndexDirty() => IsSearchBookIndexDirty = false;

    /// <summary>Takes the reply that comes before the login.</summary>
    public void InitializeBaseInfo(RpServerBaseInfoModel serverBaseInfo)
    {
        this.serverBaseInfo = serverBaseInfo;
        RebuildIndexes(new RpServerBaseInfoModel());
    }

    /// <summary>Takes the reply that comes after the login.</summary>
    public void ApplyPlayerInfo(RpServerBaseInfoModel? playerBaseInfo)
    {
        if (playerBaseInfo is null || serverBaseInfo is not { } kept)
            return;
        kept.VersionConfigs = playerBaseInfo.VersionConfigs;
        kept.TypesV2 = playerBaseInfo.TypesV2;
        kept.NewbieRecommendGroups = playerBaseInfo.NewbieRecommendGroups;
        kept.PromotingTags = playerBaseInfo.PromotingTags;
        kept.CarouselStories = playerBaseInfo.CarouselStories;
        kept.CarouselDisplayCount = playerBaseInfo.CarouselDisplayCount;
        kept.SpecialRecommendStories = playerBaseInfo.SpecialRecommendStories;
        kept.AllTimePopularTopCharts = playerBaseInfo.AllTimePopularTopCharts;
        kept.MonthTrendingTopCharts = playerBaseInfo.MonthTrendingTopCharts;
        kept.StoryIterationChains = playerBaseInfo.StoryIterationChains;
        kept.ChapterPreviews = playerBaseInfo.ChapterPreviews;
        RebuildIndexes(kept);
        Reload();
    }

    /// <summary>Empties the catalogue; <see cref="Reload"/> brings it back.</summary>
    public void Reset()
    {
        stories = null;
        playerInfo = new RpServerBaseInfoModel();
        storiesByCode.Clear();
        seriesById.Clear();
        tagsById.Clear();
        typesByName.Clear();
        Resolver.Clear();
        MarkSearchBookIndexDirty();
    }

    /// <summary>Decides anew which stories this player sees: what has been read since may have changed it.</summary>
    public void Reload()
    {
        if (serverBaseInfo is null)
            return;
        if (stories is null)
            RebuildIndexes(serverBaseInfo);
        Resolver.Clear();
        Resolver.ResolveRegion(stories, PlatformUtil.GetCountryCode());
        Resolver.ResolveIterationChains(playerInfo.StoryIterationChains, storiesByCode);
        ResetCarouselCache();
        MarkSearchBookIndexDirty();
    }

    /// <summary>Null for a story that isn't stacked.</summary>
    public StoryInfoModel? GetStoryData(string? storyCode) => IsKnown(storyCode, out var story) && Resolver.IsStacking(story) ? story : null;

    public bool IsStacking(string? code) => GetStoryData(code) is not null;

    /// <summary>The catalogue has the story and doesn't show it.</summary>
    public bool IsStoryBan(string? topic) => IsKnown(topic, out var story) && !Resolver.IsStacking(story);

    /// <summary>Stacked, and this version of the game can show it.</summary>
    public bool IsStoryAvailable(string? code) => GetStoryData(code) is { } story && !VersionConfigUtility.NeedUpdateApp(story);

    public List<string> FilterStacking(IEnumerable<string>? codes) => [.. (codes ?? []).Where(IsStacking)];

    public List<string> GetAllStoryCodes() => [.. GetStoryDataList().Where(Resolver.IsStacking).Select(static story => story.Code!)];

    /// <summary>All stories in the server's order, stacked or not.</summary>
    public StoryInfoModel[] GetStoryDataList() => stories ?? [];

    public TagModel[] GetStoryTags() => stories is null ? [] : serverBaseInfo?.TagsV2 ?? [];

    public TypeModel[] GetStoryTypes() => playerInfo.TypesV2 ?? [];

    public TagModel? GetStoryTagData(string? tagId) => string.IsNullOrEmpty(tagId) ? null : tagsById.GetValueOrDefault(tagId);

    public TypeModel? GetStoryTypeData(string? typeId) => string.IsNullOrEmpty(typeId) ? null : typesByName.GetValueOrDefault(typeId);

    /// <summary>Null for an unknown tag and for one without stories.</summary>
    public List<string>? GetStoryCodesWithTag(string? tagId) => GetStoryTagData(tagId)?.Stories is { } codes ? FilterStacking(codes) : null;

    /// <summary>Null when there is none.</summary>
    public string? GetPreviousStoryInSeries(string? code) => GetPreviousStoriesInSeries(code)?.LastOrDefault();

    /// <summary>The first part first. Null for a story that belongs to no series.</summary>
    public List<string>? GetPreviousStoriesInSeries(string? code) => GetStoryData(code)?.Series?.Id is { Length: > 0 } id
        ? [.. seriesById[id].TakeWhile(story => story.Code != code).Where(Resolver.IsStacking).Select(static story => story.Code!)]
        : null;

    /// <summary>The part before must be completed first.</summary>
    public bool IsNeedPreviousStory(string? code)
    {
        if (GetStoryData(code)?.Series is not { CompletePrevious: true, Id.Length: > 0 })
            return false;
        var previous = GetPreviousStoryInSeries(code);
        var completed = Upstairs.Game.GetStoryBrief(previous)?.CompletedChapterList;
        return completed is null || completed.Count < (GetStoryData(previous)?.Chapters?.Length ?? 0);
    }

    /// <summary>Where to begin instead: the earliest part that can be opened. Empty for a story that needs none.</summary>
    public string GetJumpPreviousStory(string? code) => GetStoryData(code)?.Series is { CompletePrevious: true }
        ? GetPreviousStoriesInSeries(code)?.Find(part => !IsNeedPreviousStory(part)) ?? ""
        : "";

    /// <summary>Null for an unknown series.</summary>
    public List<string>? GetStoriesInSeries(string? seriesId) =>
        !string.IsNullOrEmpty(seriesId) && seriesById.TryGetValue(seriesId, out var parts)
            ? [.. parts.Where(Resolver.IsStacking).Select(static story => story.Code!)]
            : null;

    public int GetSeriesLatestOrder(string? seriesId) =>
        !string.IsNullOrEmpty(seriesId) && seriesById.TryGetValue(seriesId, out var parts)
            ? parts.Where(Resolver.IsStacking).Select(static story => story.Series!.Order).Append(0).Max()
            : 0;

    public Dictionary<string, List<StoryInfoModel>> GetStoriesSeriesDic() =>
        seriesById.ToDictionary(static series => series.Key, static series => series.Value.Where(Resolver.IsStacking).ToList());

    private bool IsKnown([NotNullWhen(true)] string? code, [NotNullWhen(true)] out StoryInfoModel? story)
    {
        story = null;
        return !string.IsNullOrEmpty(code) && storiesByCode.TryGetValue(code, out story);
    }

    private void RebuildIndexes(RpServerBaseInfoModel playerInfo)
    {
        Reset();
        this.playerInfo = playerInfo;
        stories = [.. (serverBaseInfo!.Stories ?? []).Where(static story => !string.IsNullOrEmpty(story?.Code))];
        var country = PlatformUtil.GetCountryCode();
        Log.Info("CurrentCountryCode:" + country);
        Resolver.ResolveRegion(stories, country);

        foreach (var story in stories)
            storiesByCode[story.Code!] = story;
        foreach (var tag in serverBaseInfo.TagsV2 ?? [])
            if (tag?.Tag is { } id)
                tagsById[id] = tag;
        foreach (var type in playerInfo.TypesV2 ?? [])
            if (type?.TypeName is { } name)
                typesByName[name] = type;
        FindSeries(stories);
    }

    private void FindSeries(IEnumerable<StoryInfoModel> stories)
    {
        foreach (var story in stories)
            if (story.Series is not { } series)
                continue;
            else if (string.IsNullOrEmpty(series.Id))
                LogUtil.Error("Story Series Id should not be null or empty! " + story.Code);
            else if (seriesById.TryGetValue(series.Id, out var parts))
                parts.Add(story);
            else
                seriesById[series.Id] = [story];

        foreach (var (id, parts) in seriesById)
        {
            parts.Sort(static (one, other) => one.Series!.Order.CompareTo(other.Series!.Order));
            if (parts.Where(static (story, index) => story.Series!.Order != index + 1).Any())
                LogUtil.Error($"Story Series Not Valid! Please Check Orders in series `{id}`");
        }
    }
}
