using Server.Models.Data;

namespace Server.Models.Response;

/// <summary>The first reply, before the login, brings catalogue, clock and addresses; the second one, after it, what depends on the player.</summary>
[WireRecord]
public sealed class RpServerBaseInfoModel : ResponseModelBase
{
    /// <summary>Unix milliseconds.</summary>
    public long Timestamp;

    public StoryInfoModel[]? Stories;
    public VersionConfigModel[]? VersionConfigs;

    /// <summary>Negative when there is no content for this version of the game.</summary>
    public int UpdateId;

    /// <summary>Negative when there is no content for this version of the game.</summary>
    public int AssetManifestId;

    public string? CurVersion;
    public string? MinVersion;

    /// <summary>A text id; empty for the usual title.</summary>
    public string? ForceUpdateTitle;

    /// <summary>A text id; empty for the usual text.</summary>
    public string? ForceUpdateContent;

    public string? VersionFlag;

    /// <summary>Only then does the game ask for instructions.</summary>
    public bool IsInAllowList;

    public string? StoreDetailLink;
    public TagModel[]? TagsV2;

    /// <summary>Rows of the discover page.</summary>
    public TypeModel[]? TypesV2;

    public bool IsFBAccountMigrateEnabled;
    public string? FacebookAppId;

    /// <summary>The current season.</summary>
    public ReadingLicenseModel? ReadingLicense;

    /// <summary>Bit 4 turns on the debug indicator, bit 8 grants subscription rights.</summary>
    public ulong VersionFlagV2;

    public string[]? PromotingTags;
    public string[]? CarouselStories;

    /// <summary>Story codes by row category, by language, or under "DayPass".</summary>
    public Dictionary<string, List<string>>? SpecialRecommendStories;

    public List<TopChartItem>? AllTimePopularTopCharts = [];
    public List<TopChartItem>? MonthTrendingTopCharts = [];
    public StoryIterationChainsModel? StoryIterationChains;
    public List<ContentPreviewModel>? ChapterPreviews;
    public VersionInfoModel? VersionInfo;
    public bool IXA;

    /// <summary>Below 1 the game shows its own number.</summary>
    public int CarouselDisplayCount;

    public List<NewbieRecommendGroupModel>? NewbieRecommendGroups;

    /// <summary>This version of the game is too old to go on.</summary>
    public bool NeedUpdate;
}
