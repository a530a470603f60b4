using Quorvel.CoreUtil;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.UserData;

// How far the player is with each task, by the tasks' ids.
public sealed partial class PlayerDataManager
{
    /// <summary>Unix milliseconds: the time before the tasks were last looked at, by which a new week is noticed.</summary>
    public long LastTaskRefreshTimeForWeeklyRefresh { get; private set; }

    /// <summary>On the tasks' own clock.</summary>
    public DateTime LastTaskRefreshTime => TimeUtil.DateTimeFromEpoch(Tasks.LastTaskRefreshTime);

    public Dictionary<int, TaskData> DailyTaskDict => Tasks.DailyTasks ??= [];

    public Dictionary<int, TaskData> OtherTaskDict => Tasks.OtherTasks ??= [];

    public Dictionary<int, TaskData> WeeklyTaskDict => Tasks.WeeklyTasks ??= [];

    public Dictionary<int, TaskData> VipTaskDict => Tasks.VipTasks ??= [];

    private TaskModule Tasks => Document.TaskModule;

    public void SetLastTaskRefreshTime() => Tasks.LastTaskRefreshTime =
        TimeUtil.GetMillisecondsFromEpoch(TimeUtil.UtcNow.AddHours(DataEntityManager.Instance.GetKVFloat("RefreshDailyTime")));

    public void SetLastTaskRefreshTimeForWeek() => LastTaskRefreshTimeForWeeklyRefresh = Tasks.LastTaskRefreshTime;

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

    public void RenewDailyTaskDict(int id) => Renew(GetDailyTaskDict(id));

    public void RenewWeeklyTaskDict(int id)
    {
        Renew(GetWeeklyTaskDict(id));
        Document.SimpleStoryModule.WeeklyReadChapterStoryCodes = [];
    }

    public void RenewVipTaskDict(int id) => Renew(GetVipTaskDict(id));

    private static void Renew(TaskData? task)
    {
        if (task is null)
            return;
        if (!task.IsOnce && task.CurrentStatus != TaskStatus.Locked)
            task.CurrentStatus = TaskStatus.Ongoing;
        task.FinishedCount = 0;
    }
}
