namespace Server.Models.Data;

/// <summary>A story in the catalogue.</summary>
[WireRecord]
public sealed class StoryInfoModel
{
    public string? Code;

    /// <summary>Players see the text "FULLNAME_" + code instead.</summary>
    public string? FullName;

    public string? Desc;
    public string? Author;
    public List<string>? Tags;
    public List<string>? Types;
    public bool AdultContent;

    /// <summary>More chapters are to come.</summary>
    public bool Updating;

    /// <summary>Listed; withdrawn stories keep their entry.</summary>
    public bool Stacking;

    /// <summary>Above 0 in the recommended list, which is sorted by it.</summary>
    public int Recommend;

    public string? Cover;
    public ChapterInfo[]? FilteredChapters;

    /// <summary>Of the whole story, unreleased chapters included.</summary>
    public int TotalChapterCount;

    public string? SrcLanguage;
    public string? Theme;
    public int NewbieRecommend;
    public List<string>? NewbieRecommendTags;
    public string? MinVersion;

    /// <summary>The released ones, in order.</summary>
    public ChapterInfo[]? Chapters;

    public List<string> SimilarStories = [];
    public List<string> DissimilarStories = [];
    public int Rank;
    public int CompleteSeriesNum;
    public int LatestScriptVersion;
    public SeriesInfo? Series;
    public List<string>? BanCountries;

    /// <summary>When not empty, the only ones.</summary>
    public List<string>? VisibleCountries;

    public int ReleaseTime;
    public EPairing Pairing;
}
