using Quorvel.Config.Remote;

namespace Quorvel.UserData;

// How far the player is in each story. The brief of a story is part of the player's document, its details are a document of their own.
public sealed partial class PlayerDataManager
{
    private readonly Dictionary<string, DetailStoryData> storyDetails = [];
    private int? completedChaptersOfAllStories;

    /// <summary>The story that was loaded for reading last; empty before the first.</summary>
    public string LastStory
    {
        get => playerModel?.SimpleStoryModule.LastStory ?? "";
        set => Document.SimpleStoryModule.LastStory = value;
    }

    private Dictionary<string, BriefStoryData> Briefs => playerModel?.SimpleStoryModule.StoryBriefs ?? [];

    /// <summary>Forgets the details of all stories: they belong to the player who was here before.</summary>
    public void ClearStoryDetailStatus()
    {
        storyDetails.Clear();
        changedStories.Clear();
    }

    public bool ContainsStoryDetail(string code) => storyDetails.ContainsKey(code);

    public void SetStoryDetail(string code, DetailStoryData detail) => storyDetails[code] = detail;

    /// <summary>Null for a story that was never opened or whose details have not been fetched.</summary>
    public DetailStoryData? GetStoryDetail(string? storyCode) => HasReadStory(storyCode) ? storyDetails.GetValueOrDefault(storyCode!) : null;

    public bool HasReadStory(string? storyCode) => GetStoryBrief(storyCode) is not null;

    /// <summary>Null for a story that was never opened.</summary>
    public BriefStoryData? GetStoryBrief(string? storyCode) => string.IsNullOrEmpty(storyCode) ? null : Briefs.GetValueOrDefault(storyCode);

    public bool HasReadChapter(string storyCode, int chapterIndex) => GetChapterData(storyCode, chapterIndex) is not null;

    public ChapterData? GetChapterData(string storyCode, int index) => GetChapterData(GetStoryDetail(storyCode), index);

    public ChapterData? GetChapterData(DetailStoryData? detail, int index) => detail?.Chapters.GetValueOrDefault(index);

    /// <summary>No line of the chapter has been read since it was last begun anew.</summary>
    public bool IsNewChapter(string storyCode, int chapterIndex) => GetStoryBrief(storyCode)?.ChapterLineCounts.ContainsKey(chapterIndex) != true;

    public int GetResetTimes(string storyCode) => GetStoryBrief(storyCode)?.ResetTimes ?? 0;

    public string? GetChapterContentMD5(ChapterData? chapterData) => chapterData?.ContentMD5;

    /// <summary>Every chapter that is out has been read.</summary>
    public bool IsFinishedStory(string storyCode) =>
        GameConfigManager.Instance.GetStoryData(storyCode) is { } story && GetStoryBrief(storyCode) is { } brief
        && (story.Chapters?.Length ?? 0) < brief.CurChapterIndex;

    public bool HasCompletedStory(string storyCode) =>
        GetStoryBrief(storyCode) is { } brief && HasCompletedStory(GameConfigManager.Instance.GetStoryData(storyCode), brief);

    /// <summary>False while more chapters are to come.</summary>
    public static bool HasCompletedStory(StoryInfoModel? story, BriefStoryData? brief) =>
        story is { Updating: false, Chapters.Length: > 0 } && brief?.CompletedChapterList is { } completed
        && story.Chapters.All(chapter => chapter is not null && completed.Contains(chapter.ID));

    /// <summary>The chapter may be entered without another ticket. Whoever is in its middle, however they came there, reads on.</summary>
    public bool IsPayTicket(string storyCode, int index) =>
        GetStoryBrief(storyCode) is not { } brief || brief.CurChapterIndex == 1 || brief.TicketCheckedStatus.GetValueOrDefault(index)
        || brief.ChapterLineCounts.GetValueOrDefault(index) > 0;

    public int TotalCompleteChapterCountAllStoryBriefs() => Briefs.Values.Sum(brief => brief.CompletedChapterList?.Count ?? 0);

    /// <summary>Of the stories that are still on offer.</summary>
    public int TotalCompleteChapterCount() => VisitedStories.Sum(code => GetStoryBrief(code)?.CompletedChapterList?.Count ?? 0);

    /// <summary>A new list, the latest first, without stories that are no longer on offer.</summary>
    public List<string> VisitedStories => [.. (playerModel?.SimpleStoryModule.VisitedStories ?? []).Where(code => !GameConfigManager.Instance.IsStoryBan(code))];

    /// <summary>Puts a story first. Saved with the next change of the player's document.</summary>
    public void AddVisitedStory(string? code)
    {
        if (string.IsNullOrEmpty(code) || playerModel is null)
            return;
        var visited = playerModel.SimpleStoryModule.VisitedStories;
        visited.Remove(code);
        visited.Insert(0, code);
        AnalyticsUtility.UpdateBookProperties();
        UserDataManager.Instance.AddStoryLastReadTimeRecords(code);
    }

    /// <summary>Gives a story its records when it is opened for the first time.</summary>
    public void InitStory(string storyCode)
    {
        // Without a login a story can be read all the same, and nothing of it is kept.
        playerModel ??= new PlayerModel();
        if (!string.IsNullOrEmpty(storyCode) && !HasReadStory(storyCode))
            CreateNewStory(storyCode);
    }

    /// <summary>Should the story have been read before, what was given for its chapters isn't given again.</summary>
    public void CreateNewStory(string storyCode)
    {
        var before = GetStoryBrief(storyCode);
        var scriptVersion = GameConfigManager.Instance.GetStoryData(storyCode)?.LatestScriptVersion ?? 0;
        Briefs[storyCode] = new BriefStoryData
        {
            Code = storyCode,
            CurScriptVersion = scriptVersion,
            ChapterReadProgress = before?.ChapterReadProgress,
            LatestUpdateTime = before?.LatestUpdateTime ?? 0,
        };
        storyDetails[storyCode] = new DetailStoryData();
        InitStoryItem(storyCode);
        MarkBoth(storyCode);
    }

    /// <summary>Null for a story that was never opened.</summary>
    public ChapterData? CreateChapterData(string storyCode, int chapterIndex)
    {
        if (GetStoryDetail(storyCode) is not { } detail)
            return null;
        var chapter = detail.Chapters[chapterIndex] = new ChapterData { Index = chapterIndex, Cleared = false };
        InitChapterClosets(storyCode, chapterIndex);
        MarkBoth(storyCode);
        return chapter;
    }

    public void InitChapterData(string storyCode, int chapterIndex) => InitChapterClosets(storyCode, chapterIndex);

    /// <summary>The characters come as they left the chapter before.</summary>
    public void InitChapterClosets(string storyCode, int chapterIndex)
    {
        if (GetStoryDetail(storyCode) is { } detail && detail.Chapters.ContainsKey(chapterIndex))
            LogClosetCarryOver(storyCode, chapterIndex, ChapterClosetLogic.CarryOver(detail.Chapters, chapterIndex));
    }

    /// <param name="copiedFrom">0 = no earlier chapter has a record.</param>
    public static void LogClosetCarryOver(string storyCode, int chapterIndex, int copiedFrom)
    {
        if (chapterIndex < 2 || copiedFrom == chapterIndex - 1)
            return;
        if (copiedFrom < 1)
            LogUtil.Warning("{0} you are entering chapter {1}, but didn't ever enter any previous chapter", storyCode, chapterIndex);
        else
            LogUtil.Warning("{0} you are entering chapter {1}, but didn't ever enter chapter {2}, closets copied from chapter {3}",
                storyCode, chapterIndex, chapterIndex - 1, copiedFrom);
    }

    public void SetChapterLine(BriefStoryData brief, int chapterIndex, int line)
    {
        brief.ChapterLineCounts[chapterIndex] = line;
        UpdateDirtyFlag(brief);
    }

    public void IncrementExecuteLineCount(BriefStoryData brief, int chapterIndex) =>
        SetChapterLine(brief, chapterIndex, brief.ChapterLineCounts.GetValueOrDefault(chapterIndex) + 1);

    public void ClearExecuteLineCount(BriefStoryData brief, int chapterIndex)
    {
        brief.ChapterLineCounts.Remove(chapterIndex);
        brief.LettersMarks.Remove(chapterIndex);
        UpdateDirtyFlag(brief);
    }

    /// <summary>The server puts the reader to a line, whatever they have read. The mark goes with the brief, also to another device.</summary>
    public void Move(BriefStoryData brief, int chapterIndex, int line)
    {
        brief.CurChapterIndex = chapterIndex;
        brief.LettersMarks[chapterIndex] = -line;
        SetChapterLine(brief, chapterIndex, line);
    }

    public void SetCurChapterIndex(BriefStoryData brief, int chapterIndex)
    {
        brief.CurChapterIndex = chapterIndex;
        UpdateDirtyFlag(brief);
    }

    public void IncrCurChapterIndex(BriefStoryData brief) => SetCurChapterIndex(brief, brief.CurChapterIndex + 1);

    /// <summary>The next entry prepares the chapter afresh.</summary>
    public void SetCleared(string storyCode, int chapter, bool isCleared)
    {
        if (GetChapterData(storyCode, chapter) is { } record)
            record.Cleared = isCleared;
    }

    /// <summary>The first chapter needs no ticket.</summary>
    public void SetTicketChecked(string storyCode, int chapter, bool isChecked)
    {
        if (chapter > 1 && GetStoryBrief(storyCode) is { } brief)
            brief.TicketCheckedStatus[chapter] = isChecked;
    }

    /// <param name="chapter">Counts once, however often it is read to its end.</param>
    /// <returns>Whether it counted now.</returns>
    public bool FinishChapter(string storyCode, int chapter)
    {
        UpdateDirtyFlag();
        if (GetStoryBrief(storyCode) is not { } brief)
            return false;
        var total = completedChaptersOfAllStories ??= TotalCompleteChapterCountAllStoryBriefs();
        if (brief.CompletedChapterList?.Contains(chapter) == true)
            return false;
        (brief.CompletedChapterList ??= []).Add(chapter);
        brief.CompletedChapters = brief.CompletedChapterList.Count;
        if (GameConfigManager.Instance.GetStoryData(storyCode) is { } story && IsResolvedPairing(story.Pairing))
        {
            if (chapter == 1 && total == 0)
                SetPairing(story.Pairing, "FirstChapter");
            else if (HasCompletedStory(story, brief))
                RecalculatePairing("CompletedBook");
        }
        completedChaptersOfAllStories = ++total;
        AnalyticsUtility.AdjustFinishChapterMilestone(total);
        return true;
    }

    private void MarkBoth(string storyCode)
    {
        UpdateDirtyFlag();
        UpdateDirtyFlag(storyCode);
    }
}
