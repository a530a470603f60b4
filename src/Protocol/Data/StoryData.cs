namespace Server.Models.Data;

/// <summary>Brief and detail in one, as documents of old versions hold them.</summary>
[WireRecord]
public sealed class StoryData
{
    public string? Code;
    public int CurChapterIndex = 1;
    public Dictionary<string, ChosenClosetData> ChosenClosets = [];
    public Dictionary<int, ChapterData> Chapters = [];
    public Dictionary<int, bool>? ChapterReadProgress;
    public long LatestUpdateTime;
    public string? CustomName;
    public int ResetTimes;
    public int CompletedChapters;
    public Dictionary<string, StoryItem> StoryItems = [];
    public Dictionary<string, CustomName> CustomNames = [];
    public Dictionary<string, GenderChoice> GenderChoices = [];
    public int CurScriptVersion;

    /// <summary>Shares the read progress with this record.</summary>
    public BriefStoryData ToBrief()
    {
        var brief = new BriefStoryData
        {
            Code = Code,
            CurChapterIndex = CurChapterIndex,
            ChapterReadProgress = ChapterReadProgress,
            LatestUpdateTime = LatestUpdateTime,
            CustomName = CustomName,
            ResetTimes = ResetTimes,
            CompletedChapters = CompletedChapters,
            CurScriptVersion = CurScriptVersion,
        };
        // A damaged document can hold an entry without a record.
        foreach (var chapter in Chapters.Values.Where(chapter => chapter is not null))
        {
            brief.ChapterLineCounts[chapter.Index] = chapter.Line;
            brief.TicketCheckedStatus[chapter.Index] = chapter.TicketChecked;
        }

        return brief;
    }

    /// <summary>Shares its maps with this record.</summary>
    public DetailStoryData ToDetail() => new()
    {
        Chapters = Chapters,
        ChosenClosets = ChosenClosets,
        StoryItems = StoryItems,
        CustomNames = CustomNames,
        GenderChoices = GenderChoices,
    };

    /// <summary>Takes over what the two hold, and shares their maps. What this record has no place for is lost.</summary>
    public void Merge(BriefStoryData? brief, DetailStoryData? detail)
    {
        if (brief is not null)
        {
            Code = brief.Code;
            CurChapterIndex = brief.CurChapterIndex;
            ChapterReadProgress = brief.ChapterReadProgress;
            LatestUpdateTime = brief.LatestUpdateTime;
            CustomName = brief.CustomName;
            ResetTimes = brief.ResetTimes;
            CompletedChapters = brief.CompletedChapters;
            CurScriptVersion = brief.CurScriptVersion;
        }

        if (detail is not null)
        {
            Chapters = detail.Chapters;
            ChosenClosets = detail.ChosenClosets;
            StoryItems = detail.StoryItems;
            CustomNames = detail.CustomNames;
            GenderChoices = detail.GenderChoices;
        }
    }
}
