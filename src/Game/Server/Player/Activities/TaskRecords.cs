using Quorvel.CoreUtil;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.UserData;

/// <summary>How far the player is with each task, by the tasks' ids.</summary>
internal sealed class TaskRecords(TaskModule module, EventModule events)
{
    private const int DaysKept = 4;

    public Dictionary<int, TaskData> Daily => module.DailyTasks;

    public Dictionary<int, TaskData> Weekly => module.WeeklyTasks;

    public Dictionary<int, TaskData> Vip => module.VipTasks;

    public Dictionary<int, TaskData> Other => module.OtherTasks;

    /// <summary>Unix milliseconds on the tasks' own clock.</summary>
    public long RefreshTime => module.LastTaskRefreshTime;

    /// <summary>Unix milliseconds: the time before the tasks were last looked at, by which a new week is noticed.</summary>
    public long RefreshTimeBefore { get; private set; }

    /// <summary>The latest last.</summary>
    private List<EarlierTasks> Days => events.Earlier.Days;

    public void KeepRefreshTime() => RefreshTimeBefore = RefreshTime;

    public void SetRefreshTime() => module.LastTaskRefreshTime =
        TimeUtil.GetMillisecondsFromEpoch(TimeUtil.UtcNow.AddHours(DataEntityManager.Instance.GetKVFloat("RefreshDailyTime")));

    /// <summary>Before another day begins.</summary>
    /// <param name="stories">Those that the week's tasks have counted.</param>
    public void KeepDay(List<string> stories)
    {
        // A new player has had none.
        if (RefreshTime == 0)
            return;
        Days.RemoveAll(day => DayOf(day) == TimeUtil.DateTimeFromEpoch(RefreshTime).Date);
        Days.Add(PlayerDataManager.Copy(new EarlierTasks { Tasks = module, WeeklyReadChapterStoryCodes = stories }));
        if (Days.Count > DaysKept)
            Days.RemoveAt(0);
    }

    /// <summary>Null when none of the last days is the one that is looked for.</summary>
    public EarlierTasks? RecallDay(Predicate<DateTime> isIt) => Days.FindLast(day => isIt(DayOf(day))) is { } day ? PlayerDataManager.Copy(day) : null;

    public static void Renew(TaskData? task)
    {
        if (task is null)
            return;
        if (!task.IsOnce && task.CurrentStatus != TaskStatus.Locked)
            task.CurrentStatus = TaskStatus.Ongoing;
        task.FinishedCount = 0;
    }

    private static DateTime DayOf(EarlierTasks day) => TimeUtil.DateTimeFromEpoch(day.Tasks.LastTaskRefreshTime).Date;
}
