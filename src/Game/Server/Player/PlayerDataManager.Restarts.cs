using Quorvel.Config.Remote;

namespace Quorvel.UserData;

// Reading anew. What was paid stays paid: choice tags keep the letters that were ever picked, and attributes what was added once.
public sealed partial class PlayerDataManager
{
    public bool CanRestartBook(string storyCode) =>
        GetStoryBrief(storyCode) is { } brief
        && (brief.CurChapterIndex > 1 || brief.ChapterLineCounts.GetValueOrDefault(brief.CurChapterIndex) > 0);

    /// <summary>Also for the chapter after the last one: then the last one begins anew.</summary>
    public bool CanRestartChapter(string storyCode, int chapterIndex) =>
        (GameConfigManager.Instance.GetStoryData(storyCode) is { } story && (story.Chapters?.Length ?? 0) < chapterIndex)
        || GetStoryBrief(storyCode)?.ChapterLineCounts.GetValueOrDefault(chapterIndex) > 0;

    /// <summary>The player reads the chapter anew, in a reading that counts.</summary>
    public void PostRestartChapter(string code, int index, bool isSave)
    {
        if (ClearChapter(code, index) is not { } chapter)
            return;
        chapter.Cleared = true;
        SetTicketChecked(code, index, true);
        chapter.ResetTimes++;
        chapter.ReadTimes++;
        FinishRestart(code, isSave);
    }

    /// <summary>A developer jumps within the chapter: the same reading goes on.</summary>
    public void PostResetChapter(string code, int index, bool isSave)
    {
        if (ClearChapter(code, index) is not null)
            FinishRestart(code, isSave);
    }

    public void RestartStory(string storyCode)
    {
        if (GetStoryBrief(storyCode) is not { } brief)
            return;
        brief.CurChapterIndex = 1;
        RestartAllChapters(storyCode);
        AddStoryResetTimes(storyCode);
        MarkBoth(storyCode);
        UpdateDirtyFlag(brief);
        Save();
    }

    public void RestartAllChapters(string storyCode)
    {
        GetStoryBrief(storyCode)?.ChapterLineCounts.Clear();
        GetStoryBrief(storyCode)?.LettersMarks.Clear();
        foreach (var chapter in GetStoryDetail(storyCode)?.Chapters.Values ?? Enumerable.Empty<ChapterData>())
        {
            chapter.Cleared = true;
            SetTicketChecked(storyCode, chapter.Index, false);
            chapter.CurClosets.Clear();
            ClearReading(chapter);
        }
    }

    /// <summary>The letters of this reading go; what was ever picked stays.</summary>
    public void ResetOptions(ChapterData chapter)
    {
        foreach (var option in chapter.Options.Values)
            option.CurOption.Clear();
    }

    public void AddChapterResetTimes(string storyCode, int chapterIndex)
    {
        if (GetChapterData(storyCode, chapterIndex) is { } chapter)
            chapter.ResetTimes++;
    }

    public void AddStoryResetTimes(string storyCode)
    {
        if (GetStoryBrief(storyCode) is not { } brief)
            return;
        brief.ResetTimes++;
        foreach (var chapter in GetStoryDetail(storyCode)?.Chapters.Values ?? Enumerable.Empty<ChapterData>())
            chapter.ResetTimes++;
    }

    public void ResetLastPositionTag(string storyCode, int chapterIndex)
    {
        if (GetChapterData(storyCode, chapterIndex) is { } chapter)
            chapter.LastPositionTag = "";
    }

    private ChapterData? ClearChapter(string code, int index)
    {
        if (GetStoryBrief(code) is not { } brief)
            return null;
        ClearExecuteLineCount(brief, index);
        if (GetChapterData(code, index) is not { } chapter)
            return null;
        ClearReading(chapter);
        InitChapterClosets(code, index);
        return chapter;
    }

    private void ClearReading(ChapterData chapter)
    {
        ResetOptions(chapter);
        chapter.LettersMark = null;
        chapter.ReadDuration = 0;
        chapter.LastPositionTag = "";
        chapter.AcquiredItems.Clear();
    }

    private void FinishRestart(string code, bool isSave)
    {
        UpdateDirtyFlag(code);
        if (isSave)
            Save();
    }
}
