using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// How far the player is with each task.
public sealed partial class PlayerDataManager
{
    private TaskRecords? tasks;

    /// <summary>Unix milliseconds: the time before the tasks were last looked at, by which a new week is noticed.</summary>
    public long LastTaskRefreshTimeForWeeklyRefresh => Tasks.RefreshTimeBefore;

    /// <summary>On the tasks' own clock.</summary>
    public DateTime LastTaskRefreshTime => TimeUtil.DateTimeFromEpoch(Tasks.RefreshTime);

    public Dictionary<int, TaskData> DailyTaskDict => Tasks.Daily;

    public Dictionary<int, TaskData> OtherTaskDict => Tasks.Other;

    public Dictionary<int, TaskData> WeeklyTaskDict => Tasks.Weekly;

    public Dictionary<int, TaskData> VipTaskDict => Tasks.Vip;

    /// <summary>Stories that the week's tasks have counted.</summary>
    public List<string> WeeklyReadStories
    {
        get => Document.SimpleStoryModule.WeeklyReadChapterStoryCodes;
        set => Document.SimpleStoryModule.WeeklyReadChapterStoryCodes = value;
    }

    private TaskRecords Tasks => tasks ?? throw NoPlayer();

    public void SetLastTaskRefreshTime() => Tasks.SetRefreshTime();

    public void SetLastTaskRefreshTimeForWeek() => Tasks.KeepRefreshTime();

    /// <summary>How the tasks stand, before another day begins.</summary>
    public void KeepDayOfTasks() => Tasks.KeepDay(WeeklyReadStories);

    /// <summary>How the tasks stood at the end of one of the last days; null when the day that is looked for isn't among these.</summary>
    public EarlierTasks? RecallDayOfTasks(Predicate<DateTime> isIt) => Tasks.RecallDay(isIt);

    public void AddDailyTaskDict(int id, TaskData task) => DailyTaskDict[id] = task;

    public void AddOtherTaskDict(int id, TaskData task) => OtherTaskDict[id] = task;

    public void AddWeeklyTaskDict(int id, TaskData task) => WeeklyTaskDict[id] = task;

    public void AddVipTaskDict(int id, TaskData task) => VipTaskDict[id] = task;

    public void DeleteDailyTaskDict(int id) => DailyTaskDict.Remove(id);

    public void DeleteOtherTaskDict(int id) => OtherTaskDict.Remove(id);

    public void DeleteWeeklyTaskDict(int id) => WeeklyTaskDict.Remove(id);

    public void DeleteVipTaskDict(int id) => VipTaskDict.Remove(id);

    public TaskData? GetDailyTaskDict(int id) => DailyTaskDict.GetValueOrDefault(id);

    public TaskData? GetOtherTaskDict(int id) => OtherTaskDict.GetValueOrDefault(id);

    public TaskData? GetWeeklyTaskDict(int id) => WeeklyTaskDict.GetValueOrDefault(id);

    public TaskData? GetVipTaskDict(int id) => VipTaskDict.GetValueOrDefault(id);

    public void RenewDailyTaskDict(int id) => TaskRecords.Renew(GetDailyTaskDict(id));

    public void RenewWeeklyTaskDict(int id)
    {
        TaskRecords.Renew(GetWeeklyTaskDict(id));
        WeeklyReadStories = [];
    }

    public void RenewVipTaskDict(int id) => TaskRecords.Renew(GetVipTaskDict(id));
}
