using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UI;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.TaskSystem;

/// <summary>
/// The tasks of the day and the week, and those of subscribers. Whoever sees the player do something hands it to <see cref="TriggerTask(TaskEvent)"/>.
/// A task counts as completed when the server has paid its reward, so that nothing is lost and nothing is paid twice; what is still due
/// is asked for again with the next look at the tasks.
/// </summary>
public sealed partial class TaskManager : SimpleSingleton<TaskManager>
{
    private readonly HashSet<string> beingPaid = [];

    /// <summary>What the player did for a new day's or week's tasks while the old reward was still being paid.</summary>
    private readonly List<(TaskForm Form, EntityTask.Data Row)> waiting = [];

    private bool isNewDay, isNewWeek;

    /// <summary>By task: how often it has counted since a view last showed it.</summary>
    private Dictionary<int, int> TaskChangeDict = [];

    /// <summary>Hours by which the tasks' day begins before the UTC day.</summary>
    public float REFRESH_DAILY_TASK_TIME => DataEntityManager.Instance.GetKVFloat("RefreshDailyTime");

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private DateTime TaskClock => TimeUtil.UtcNow.AddHours(REFRESH_DAILY_TASK_TIME);

    public void TriggerTask(TaskEvent taskEvent)
    {
        if (!Player.IsValid())
            return;
        if (EventTypeToClassDict.TryGetValue(taskEvent._taskEventType, out var trigger))
            trigger(taskEvent);
    }

    public void TriggerTask(int taskType, TaskForm form)
    {
        foreach (var row in RowsOf(form).Values.Where(row => row.TaskType == taskType))
            TriggerTargetTask(RecordsOf(form).GetValueOrDefault(row.ID), row, form);
    }

    /// <summary>Looks whether a new day or week has begun.</summary>
    public void RefreshTask()
    {
        if (!Player.IsValid())
            return;
        PayWhatIsDue();
        CheckIsNewDay();
        CheckIsNewWeek();
        RefreshDailyTask(false);
        RefreshOtherTask();
        RefreshWeeklyTask(false);
        RefreshVipTask(false);
        CheckLoginTask();
        Player.UpdateDirtyFlag();
    }

    public void CheckIsNewDay()
    {
        Player.SetLastTaskRefreshTimeForWeek();
        var today = TaskClock.Date;
        isNewDay = today != Player.LastTaskRefreshTime.Date;
        if (!isNewDay)
            return;
        Player.KeepDayOfTasks();
        isNewDay = !Recall(day => day == today, TaskForm.Daily, TaskForm.Vip);
        Player.SetLastTaskRefreshTime();
    }

    /// <summary>Weeks begin on Sunday.</summary>
    public void CheckIsNewWeek()
    {
        var (before, now) = (WeekOf(TimeUtil.DateTimeFromEpoch(Player.LastTaskRefreshTimeForWeeklyRefresh)), WeekOf(TaskClock));
        isNewWeek = before != now && !Recall(day => WeekOf(day) == now, TaskForm.Weekly);
        Player.SetLastTaskRefreshTimeForWeek();
    }

    /// <param name="forceRenew">Also within the day.</param>
    public void RefreshDailyTask(bool forceRenew) => Refresh(TaskForm.Daily, forceRenew || isNewDay);

    public void RefreshWeeklyTask(bool forceRenew) => Refresh(TaskForm.Weekly, forceRenew || isNewWeek);

    public void RefreshVipTask(bool forceRenew) => Refresh(TaskForm.Vip, forceRenew || isNewDay);

    public void RefreshOtherTask() => Refresh(TaskForm.Other, false);

    public void CheckLoginTask()
    {
        if (isNewDay)
            TriggerTask(new LoginTaskEvent());
    }

    /// <summary>A purchase task is found by its product; its row's id is its type.</summary>
    public void PurchaseItemTask(string productId)
    {
        foreach (var row in RowsOf(TaskForm.Daily).Values.Where(row => row.Parameter == productId && productId.Length > 0).ToList())
            TriggerTask(row.ID, TaskForm.Daily);
    }

    public void ClearAllTask()
    {
        foreach (var form in Enum.GetValues<TaskForm>())
            RecordsOf(form).Clear();
        Player.UpdateDirtyFlag();
    }

    public void AddTaskChange(int taskId, int change) => TaskChangeDict[taskId] = TaskChangeDict.GetValueOrDefault(taskId) + change;

    public void DeleteTaskChange(int taskId) => TaskChangeDict.Remove(taskId);

    public void ClearTaskChange() => TaskChangeDict.Clear();

    public Dictionary<int, int> GetTaskChange() => TaskChangeDict;

    /// <summary>Names the reward of this day's or week's task.</summary>
    public string ClaimOf(TaskForm form, int id, int count)
    {
        var day = Player.LastTaskRefreshTime.Date;
        var since = form switch
        {
            TaskForm.Other => DateTime.UnixEpoch,
            TaskForm.Weekly => WeekOf(day),
            _ => day,
        };
        return $"{form}Task {id} {since:yyyyMMdd} {count}";
    }

    protected override bool IsOfPlayer => true;

    protected override void Init()
    {
        TamberEventManager.AddListener<RefreshTaskEvent>(OnRefreshTaskEvent);
        TamberEventManager.AddListener<NewDayEvent>(OnNewDayEvent);
        TamberEventManager.AddListener<LockTaskEvent>(OnLockTaskEvent);
        TamberEventManager.AddListener<UnLockTaskEvent>(OnUnLockTaskEvent);
        TamberEventManager.AddListener<TaskCompletedEvent>(OnTaskCompletedEvent);
    }

    public override void Destroy()
    {
        TamberEventManager.RemoveListener<RefreshTaskEvent>(OnRefreshTaskEvent);
        TamberEventManager.RemoveListener<NewDayEvent>(OnNewDayEvent);
        TamberEventManager.RemoveListener<LockTaskEvent>(OnLockTaskEvent);
        TamberEventManager.RemoveListener<UnLockTaskEvent>(OnUnLockTaskEvent);
        TamberEventManager.RemoveListener<TaskCompletedEvent>(OnTaskCompletedEvent);
        base.Destroy();
    }

    private static Dictionary<int, EntityTask.Data> RowsOf(TaskForm form) => form switch
    {
        TaskForm.Daily => DataEntityManager.Instance.GetDailyTaskInfoList(),
        TaskForm.Weekly => DataEntityManager.Instance.GetWeeklyTaskInfoList(),
        TaskForm.Vip => DataEntityManager.Instance.GetVipTaskInfoList(),
        _ => DataEntityManager.Instance.GetOtherTaskInfoList(),
    };

    private static Dictionary<int, TaskData> RecordsOf(TaskForm form) => form switch
    {
        TaskForm.Daily => Player.DailyTaskDict,
        TaskForm.Weekly => Player.WeeklyTaskDict,
        TaskForm.Vip => Player.VipTaskDict,
        _ => Player.OtherTaskDict,
    };

    private static bool IsReached(TaskData record) => record.Times >= 0 && record.FinishedCount >= Math.Max(1, record.Times);

    private static Action<int> RenewerOf(TaskForm form) => form switch
    {
        TaskForm.Daily => Player.RenewDailyTaskDict,
        TaskForm.Weekly => Player.RenewWeeklyTaskDict,
        TaskForm.Vip => Player.RenewVipTaskDict,
        _ => static _ => { },
    };

    /// <summary>The reward has not been paid yet.</summary>
    private static bool IsDue(TaskForm form, TaskData record) =>
        form != TaskForm.Vip && record.CurrentStatus == TaskStatus.Ongoing && IsReached(record);

    private static void Refresh(TaskForm form, bool renews)
    {
        var renew = RenewerOf(form);
        var records = RecordsOf(form);
        foreach (var row in RowsOf(form).Values.Where(static row => row.Enabled))
        {
            records.TryAdd(row.ID, new TaskData { Times = row.Times, IsOnce = row.Once });
            if (renews && !IsDue(form, records[row.ID]))
                renew(row.ID);
        }
    }

    private static DateTime WeekOf(DateTime time) => time.Date.AddDays(-(int)time.DayOfWeek);

    /// <summary>The clock was wrong for a while, and what was done before counts again.</summary>
    private static bool Recall(Predicate<DateTime> isIt, params TaskForm[] forms)
    {
        if (Player.RecallDayOfTasks(isIt) is not { } then)
            return false;
        foreach (var form in forms)
        {
            var tasks = form switch
            {
                TaskForm.Daily => then.Tasks.DailyTasks,
                TaskForm.Weekly => then.Tasks.WeeklyTasks,
                _ => then.Tasks.VipTasks,
            };
            foreach (var (id, task) in tasks)
                // A task that is done once belongs to no day. A reward that is due is carried along until it is paid, and paid once.
                if (RecordsOf(form).GetValueOrDefault(id) is not { } record || !(record.IsOnce || IsDue(form, record) || IsDue(form, task)))
                    RecordsOf(form)[id] = task;
        }
        if (forms.Contains(TaskForm.Weekly))
            Player.WeeklyReadStories = then.WeeklyReadChapterStoryCodes;
        return true;
    }

    private static void SetStatus(int id, TaskForm form, TaskStatus status)
    {
        if (RecordsOf(form).GetValueOrDefault(id) is { } record)
            record.CurrentStatus = status;
    }

    private void TriggerTargetTask(TaskData? record, EntityTask.Data row, TaskForm form)
    {
        if (record?.CurrentStatus != TaskStatus.Ongoing)
            return;
        if (IsReached(record) && form != TaskForm.Vip)
        {
            if (IsDue(form, record) && !beingPaid.Contains(ClaimOf(form, row.ID, record.FinishedCount)))
                waiting.Add((form, row));
            return;
        }
        record.FinishedCount++;
        AddTaskChange(row.ID, 1);
        AnalyticsUtility.TaskGet($"{form}Task", row.ID, record.FinishedCount);
        if (form != TaskForm.Vip && record.FinishedCount >= record.Times)
            TamberEventManager.Raise(new TaskCompletedEvent(row, form, ClaimOf(form, row.ID, record.FinishedCount), record));
        else if (form == TaskForm.Vip && IsReached(record))
        {
            // Subscribers take the reward themselves.
            record.CurrentStatus = TaskStatus.Completed;
            if (Player.HasSubscriptionRights)
                RedpointManager.Instance.TriggerRedpoint(RedpointEventType.Task);
        }
        Player.UpdateDirtyFlag();
    }

    /// <summary>Without a connection a reward waits, at most until the player looks at the tasks again.</summary>
    public void PayWhatIsDue()
    {
        foreach (var form in Enum.GetValues<TaskForm>())
            foreach (var (id, record) in RecordsOf(form))
                if (IsDue(form, record) && RowsOf(form).GetValueOrDefault(id) is { } row)
                    TamberEventManager.Raise(new TaskCompletedEvent(row, form, ClaimOf(form, id, record.FinishedCount), record));
    }

    private void OnRefreshTaskEvent(RefreshTaskEvent _) => RefreshTask();

    /// <summary>Midnight may come in the middle of a story, where no countdown runs.</summary>
    private void OnNewDayEvent(NewDayEvent _) => RefreshTask();

    private void OnLockTaskEvent(LockTaskEvent e) => SetStatus(e.Id, e.Form, TaskStatus.Locked);

    private void OnUnLockTaskEvent(UnLockTaskEvent e) => SetStatus(e.Id, e.Form, TaskStatus.Ongoing);

    private void OnTaskCompletedEvent(TaskCompletedEvent e)
    {
        if (!beingPaid.Add(e.Claim))
            return;
        var source = e.IsVipTask ? ItemSource.res_viptask
            : e.IsWeeklyTask ? ItemSource.res_weeklytask
            : ItemSource.res_task;
        LogUtil.Debug("ItemSource:" + source);
        if (e is not { ItemId: [var item, ..], ItemCount: [var count, ..] })
        {
            Record();
            return;
        }
        Player.AddItems([new ItemGroup(item, count)], true, e.Claim, (_, _, _) =>
        {
            Record();
            AnalyticsUtility.RewardGet("", source.ToString(), item, count);
            UIPopCache.Instance.AddPopsDict(PopViewType.RewardTip, () =>
            {
                if (WindowManager.Instance?.LoadPanel<UIPopCommonRewardCoinTip>(nameof(UIPopCommonRewardCoinTip)) is not { } tip)
                    return;
                tip.SetTip(count, e.DescLocalizitionId, item);
                tip.Open();
            });
            TamberEventManager.Raise(new RefreshTaskViewEvent());
        },
        // Nothing is marked: the reward stays due.
        () => beingPaid.Remove(e.Claim), source, -1,
        // Who reads on waits for nothing; a subscriber has tapped for the reward.
        isLock: e.IsVipTask);

        void Record()
        {
            beingPaid.Remove(e.Claim);
            if (e.Record is not { Times: >= 0 } record)
                return;
            record.CurrentStatus = e.IsVipTask ? TaskStatus.Received : TaskStatus.Completed;
            // Paid late: the next day's task has waited for it.
            if (e.Claim != ClaimOf(e.Form, e.Id, record.FinishedCount) && RecordsOf(e.Form).GetValueOrDefault(e.Id) == record)
            {
                RenewerOf(e.Form)(e.Id);
                var missed = waiting.FindAll(done => done.Form == e.Form && done.Row.ID == e.Id);
                waiting.RemoveAll(missed.Contains);
                missed.ForEach(done => TriggerTargetTask(record, done.Row, done.Form));
            }
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.Task);
            Player.UpdateDirtyFlag();
        }
    }
}
