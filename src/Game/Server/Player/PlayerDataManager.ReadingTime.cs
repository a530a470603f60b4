using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// How long and how often the player reads. Durations are seconds.
public sealed partial class PlayerDataManager
{
    public int DailyReadDuration => playerModel?.SimpleStoryModule.DailyReadDuration ?? 0;

    public long TotalReadDuration => playerModel?.SimpleStoryModule.TotalReadDuration ?? 0;

    /// <summary>When the daily duration last grew; the epoch when never.</summary>
    public DateTime DailyReadDurationRecordTime => TimeUtil.DateTimeFromEpoch(playerModel?.SimpleStoryModule.DailyReadDurationRecordTime ?? 0);

    public void AddReadTimes(string? code, ChapterData? chapterData)
    {
        if (chapterData is null)
            return;
        chapterData.ReadTimes++;
        UpdateDirtyFlag(code);
    }

    /// <param name="changeTime">Added to what was read before.</param>
    public void SetReadDuration(string? code, ChapterData? chapterData, long changeTime)
    {
        if (chapterData is null)
            return;
        chapterData.ReadDuration += changeTime;
        UpdateDirtyFlag(code);
    }

    public int GetReadTimes(string storyCode, int chapterIndex) => GetChapterData(storyCode, chapterIndex)?.ReadTimes ?? 0;

    /// <param name="changeTime">Added to what was read before.</param>
    public void SetDailyReadDuration(int changeTime)
    {
        var stories = Document.SimpleStoryModule;
        stories.DailyReadDuration += changeTime;
        stories.TotalReadDuration += changeTime;
        stories.DailyReadDurationRecordTime = TimeUtil.MilliTimestamp;
        UpdateDirtyFlag();
        AnalyticsUtility.UpdatedDayReadtimeProperty();
    }

    public void ResetDailyReadDuration()
    {
        Document.SimpleStoryModule.DailyReadDuration = 0;
        UpdateDirtyFlag();
        AnalyticsUtility.UpdatedDayReadtimeProperty();
    }

    /// <summary>False only for the first call of the week with this story.</summary>
    public bool CheckChapterStoryCodeHasRead(string code)
    {
        if (WeeklyReadStories.Contains(code))
            return true;
        WeeklyReadStories.Add(code);
        return false;
    }
}
