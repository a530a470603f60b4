namespace Server.Models.Data;

/// <summary>The player's reading, and where they stand in each story.</summary>
[WireRecord]
public sealed class StoryModule
{
    /// <summary>Codes, the latest first.</summary>
    public List<string> VisitedStories = [];

    public List<string> FavoriteStories = [];

    /// <summary>In documents of old versions only.</summary>
    public Dictionary<string, StoryData>? Stories;

    public bool IsInStoryToday;

    /// <summary>The code of the story entered last.</summary>
    public string? LastStory;

    /// <summary>Seconds.</summary>
    public int DailyReadDuration;

    /// <summary>When the daily duration last grew, in Unix milliseconds.</summary>
    public long DailyReadDurationRecordTime;

    /// <summary>Seconds.</summary>
    public long TotalReadDuration;

    /// <summary>By story code. A story counts as read when it has a brief.</summary>
    public Dictionary<string, BriefStoryData> StoryBriefs = [];

    /// <summary>Stories in which a chapter was completed this week.</summary>
    public List<string> WeeklyReadChapterStoryCodes = [];
}
