using Quorvel.Config.Remote;

namespace Quorvel.UserData;

/// <summary>
/// What the reader has reached in the open story: position, choices, attributes, names, looks and items. Works on the records of the
/// player's documents, in place, and marks them; only the totals of the attributes are its own. Lives as long as the story director.
/// </summary>
public sealed partial class PlayerStoryDataManager
{
    private BriefStoryData curBriefStory = new();
    private DetailStoryData curDetailStory = new();
    private ChapterData? curChapter;

    public int CurChapterIndex => curBriefStory.CurChapterIndex;

    public int CurScriptVersion => curBriefStory.CurScriptVersion;

    public ChapterData? CurChapter => curChapter;

    public bool CurChapterExists => curChapter is not null;

    public int CurChapterReadTimes => curChapter?.ReadTimes ?? 0;

    /// <summary>Seconds.</summary>
    public long CurChapterReadDuration => curChapter?.ReadDuration ?? 0;

    public string? CurChapterLastPositionTag => curChapter?.LastPositionTag;

    public bool IsChapterAdDisplayed => curChapter?.IsAdDisplayed ?? false;

    /// <summary>Lines executed so far.</summary>
    public int CurChapterLine => GetChapterLineCount(OpenChapter.Index);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private string? Code => curBriefStory.Code;

    private ChapterData OpenChapter => curChapter ?? throw new InvalidOperationException("No chapter has been selected.");

    /// <summary>Selects a chapter. The details of a story that was read before should have been fetched: another device may have been there.</summary>
    public void InitCurStoryChapter(string storyCode, int chapterIndex)
    {
        Player.InitStory(storyCode);
        curBriefStory = Player.GetStoryBrief(storyCode) ?? throw new ArgumentException("A story needs a code.", nameof(storyCode));
        curDetailStory = Player.GetStoryDetail(storyCode) ?? Player.RecallStoryDetail(storyCode);
        var action = ChapterClosetLogic.OnEnterChapter(
            curDetailStory.Chapters, chapterIndex, GetChapterLineCount(chapterIndex), curBriefStory.HasInheritedData, out var copiedFrom);
        if (action != ChapterEnterAction.Resume)
            PlayerDataManager.LogClosetCarryOver(storyCode, chapterIndex, copiedFrom);
        curChapter = curDetailStory.Chapters[chapterIndex];
        UpdateDirtyFlag(withMain: true);
    }

    /// <summary>The reader has gone.</summary>
    public void Close()
    {
        (curBriefStory, curDetailStory, curChapter) = (new(), new(), null);
        curAttributes.Clear();
        tempOptions.Clear();
    }

    public void SetCurDetailStory(DetailStoryData detail) => curDetailStory = detail;

    public int GetChapterLineCount(int chapterIndex) => curBriefStory.ChapterLineCounts.GetValueOrDefault(chapterIndex);

    /// <summary>False when count and letters don't belong together: one of the two documents was lost, and an older one stands in.</summary>
    public bool IsLineOfLetters => !curBriefStory.LettersMarks.TryGetValue(OpenChapter.Index, out var mark) || mark == OpenChapter.LettersMark;

    /// <summary>The server has put the reader to this line, whatever was read and picked on the way.</summary>
    public bool IsMoved => CurChapterLine > 0 && curBriefStory.LettersMarks.GetValueOrDefault(OpenChapter.Index) == -CurChapterLine;

    public void SetCurChapterLine(int line)
    {
        // Whoever comes back finds the place that was left, and has read nothing yet.
        if (line != CurChapterLine)
            Player.SetChapterLine(curBriefStory, OpenChapter.Index, line);
    }

    public void SetCurChapterIndex(int index) => Player.SetCurChapterIndex(curBriefStory, index);

    public void IncrExecuteLineCount() => Player.IncrementExecuteLineCount(curBriefStory, OpenChapter.Index);

    public void ClearExecuteLineCount() => Player.ClearExecuteLineCount(curBriefStory, OpenChapter.Index);

    public void IncrCurChapterIndex() => Player.IncrCurChapterIndex(curBriefStory);

    public string? GetCurChapterContentMD5() => Player.GetChapterContentMD5(curChapter);

    public void SetCurChapterContentMD5(string md5)
    {
        if (curChapter is null)
        {
            LogUtil.Error("[PlayerDataManager] Story CurChapter is NULL!");
            return;
        }
        curChapter.ContentMD5 = md5;
        UpdateDirtyFlag();
    }

    public void SaveLastPositionTag(string? positionTag)
    {
        OpenChapter.LastPositionTag = positionTag;
        UpdateDirtyFlag();
    }

    /// <param name="changeTime">Seconds, added to what was read before.</param>
    public void SetReadDuration(long changeTime) => Player.SetReadDuration(Code, curChapter, changeTime);

    public void AddReadTimes() => Player.AddReadTimes(Code, curChapter);

    public void SetChapterAdDisplayed() => OpenChapter.IsAdDisplayed = true;

    /// <summary>The chapter's completion reward has been booked.</summary>
    public void CompleteChapter(int index)
    {
        (curBriefStory.ChapterReadProgress ??= [])[index] = true;
        Player.UpdateDirtyFlag();
        AnalyticsUtility.UpdateBookProperties();
    }

    public bool IsCompleteChapter(int index) => curBriefStory.ChapterReadProgress?.GetValueOrDefault(index) ?? false;

    /// <param name="progress">0 = known but not gained.</param>
    public void AddOrSetStoryItem(StoryConfigItem configItem, int progress) =>
        Player.AddOrSetStoryItem(Code, curDetailStory, OpenChapter, configItem, progress);

    public bool IsActiveStoryItem(string itemId) => Player.IsActiveStoryItem(Code ?? "", itemId);

    public int GetActiveStoryItemCount() => Player.GetActiveStoryItemCount(Code ?? "").Active;

    // Beginning anew

    public void RestartChapter(string storyCode, int chapterIndex, bool isSave) =>
        Player.PostRestartChapter(storyCode, BackToLastChapter(storyCode, chapterIndex), isSave);

    /// <returns>The chapter that begins anew.</returns>
    public int RestartLastChapter(string code, bool isSave)
    {
        if (Player.GetStoryBrief(code) is not { } brief)
            return 1;
        brief.CurChapterIndex = Math.Max(brief.CurChapterIndex - 1, 1);
        var restarted = brief.CurChapterIndex;
        RestartChapter(code, restarted, isSave);
        return restarted;
    }

    /// <summary>For a developer's jump, which ends with <see cref="OptionsSetDefault"/>.</summary>
    public void ResetChapter(string code, int index, bool isSave)
    {
        index = BackToLastChapter(code, index);
        // The jump takes the letters that the reset forgets.
        OptionsSetFastComplete();
        Player.PostResetChapter(code, index, isSave);
        InitCurrentChapterAttributes(code, index);
        UpdateDirtyFlag(withMain: true);
    }

    /// <summary>Who has read all that is out stands behind the last chapter.</summary>
    private int BackToLastChapter(string storyCode, int chapterIndex)
    {
        var last = GameConfigManager.Instance.GetTotalUpdatedChapterCount(storyCode);
        if (last < 1 || chapterIndex <= last || Player.GetStoryBrief(storyCode) is not { } brief)
            return chapterIndex;
        curBriefStory = brief;
        return brief.CurChapterIndex = last;
    }

    private void UpdateDirtyFlag(bool withMain = false)
    {
        Player.UpdateDirtyFlag(Code);
        if (withMain)
            Player.UpdateDirtyFlag();
    }
}
