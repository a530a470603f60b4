using Quorvel.CoreUtil;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.UI;

/// <summary>The tasks on the page of events: those of the day, the week and of subscribers, with the times of their renewal, and the gifts for a return.</summary>
public sealed class EventsTaskLists : Component
{
    private const float SecondsPerCell = 0.1f, GrowSeconds = 0.8f;

    [Field] private UITaskListCell DailyTaskListCell = null!, WeeklyTaskListCell = null!;

    /// <summary>As many as subscribers have tasks.</summary>
    [Field] private List<UITaskListCell> VipTaskList = [];

    /// <summary>By the number that the tables give.</summary>
    [Field] private List<ItemSpriteList> TaskItemIcons = [];

    [Field] private UITextLocalization DailyCountDownText = null!, WeeklyCountDownText = null!, VipCountDownText = null!;
    [Field] private SceneObject ReturnRewardArea = null!;
    [Field] private UITextLocalization ReturnRewardCountDown = null!;
    [Field] private SceneObject BecomeVipButton = null!;

    /// <summary>What lies behind the subscribers' tasks, for them and for everybody else.</summary>
    [Field] private SceneObject BecomeVipBg = null!, NoVipBg = null!;

    private readonly List<UITaskListCell> DailyTaskList = [], WeeklyTaskList = [];
    private long shownSecond = -1;
    private DateTime day;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    public void Refresh()
    {
        day = TimeUtil.UtcNow.Date;
        RefreshReturnRewardArea();
        RefreshDailyTask();
        RefreshWeeklyTask();
        RefreshVipTask();
        // Together, at the end: each list looks up how far its tasks have come since the player last saw it.
        if (UILobbyScene.CurrentPageIndex == UILobbyScene.EventPageIndex)
            TaskManager.Instance.ClearTaskChange();
        ShowTimes();
    }

    public void RefreshDailyTask()
    {
        ClearAllDailyTask();
        Fill(DailyTaskList, DailyTaskListCell, Tables.GetDailyTaskInfoList(), Player.GetDailyTaskDict);
    }

    public void RefreshWeeklyTask()
    {
        ClearAllWeeklyTask();
        Fill(WeeklyTaskList, WeeklyTaskListCell, Tables.GetWeeklyTaskInfoList(), Player.GetWeeklyTaskDict);
    }

    public void ClearAllDailyTask() => Hide([DailyTaskListCell, .. DailyTaskList]);

    public void ClearAllWeeklyTask() => Hide([WeeklyTaskListCell, .. WeeklyTaskList]);

    public void ClearAllVipTask() => Hide(VipTaskList);

    public void RefreshVipTask()
    {
        BecomeVipButton.SetActive(!Player.HasSubscriptionRights);
        BecomeVipBg.SetActive(Player.HasSubscriptionRights);
        NoVipBg.SetActive(!Player.HasSubscriptionRights);
        ClearAllVipTask();
        foreach (var (row, i) in Tables.GetVipTaskInfoList().Values.Where(static row => row.Enabled).Take(VipTaskList.Count).Select(static (row, i) => (row, i)))
        {
            var cell = VipTaskList[i];
            cell.CurVipTaskType = row.ID;
            var record = Player.GetVipTaskDict(row.ID);
            Show(cell, row, record);
            cell.Done?.SetActive(record?.CurrentStatus == TaskStatus.Received);
            cell.VipClaimBtn?.SetActive(record?.CurrentStatus == TaskStatus.Completed);
        }
    }

    public void RefreshReturnRewardArea()
    {
        var isRunning = Player.ReturnRewardTriggerTime > 0 && Player.ReturnRewardClaimedDayCount < 7 && ActivitiesManager.Instance.GetReturnRewardLeftTime() >= 1;
        ReturnRewardArea.SetActive(isRunning);
        if (isRunning)
            ActivitiesManager.Instance.SetReturnRewardLeftDayString(ReturnRewardCountDown, false);
    }

    public void ShowInAnim()
    {
        foreach (var list in (List<UITaskListCell>[])[DailyTaskList, WeeklyTaskList])
            for (var i = 0; i < list.Count; i++)
                if (list[i].Object.ActiveSelf)
                    list[i].ShowInAnim(SecondsPerCell * i);
    }

    /// <summary>For cells that came while the others stood already.</summary>
    public void ShowIdle2Anim()
    {
        foreach (var cell in DailyTaskList.Concat(WeeklyTaskList))
            if (cell.Object.ActiveSelf)
                cell.ShowIdle2Anim();
    }

    protected override void OnEnable() => this.Listen<RefreshTaskViewEvent>(OnRefresh);

    protected override void OnUpdate()
    {
        if (shownSecond < 0 || TimeUtil.Timestamp == shownSecond)
            return;
        if (TimeUtil.UtcNow.Date != day)
        {
            TaskManager.Instance.RefreshTask();
            Refresh();
            ShowIdle2Anim();
        }
        else
        {
            ShowTimes();
            RefreshReturnRewardArea();
        }
    }

    private void ShowTimes()
    {
        var now = TimeUtil.UtcNow;
        shownSecond = TimeUtil.Timestamp;
        var untilMidnight = ActivitiesManager.Clock((long)(now.Date.AddDays(1) - now).TotalSeconds);
        DailyCountDownText.SetTextDirect(untilMidnight);
        VipCountDownText.SetTextDirect(untilMidnight);
        var week = now.Date.AddDays(7 - (int)now.AddHours(TaskManager.Instance.REFRESH_DAILY_TASK_TIME).DayOfWeek) - now;
        WeeklyCountDownText.AsItIs = week.Days < 1;
        if (week.Days < 1)
        {
            WeeklyCountDownText.SetTextDirect(ActivitiesManager.Clock((long)week.TotalSeconds));
            return;
        }
        WeeklyCountDownText.SetParam("DAY", $"{week.Days}");
        WeeklyCountDownText.SetParam("HOUR", $"{week.Hours}");
        WeeklyCountDownText.text = "WEEKLY_TASK_DAY_COUNTDOWN";
    }

    private static void Hide(List<UITaskListCell> cells) => cells.ForEach(static cell => cell.Object.SetActive(false));

    private void Fill(List<UITaskListCell> cells, UITaskListCell template, Dictionary<int, EntityTask.Data> rows, Func<int, TaskData?> recordOf)
    {
        var count = 0;
        foreach (var row in rows.Values.Where(static row => row.Enabled))
        {
            if (cells.Count == count)
            {
                var made = cells.Count == 0 ? template : template.Instantiate(template.Object.Parent);
                made.Object.SiblingIndex = template.Object.SiblingIndex + count;
                cells.Add(made);
            }
            var record = recordOf(row.ID);
            Show(cells[count], row, record);
            cells[count++].Done?.SetActive(record?.CurrentStatus is TaskStatus.Completed or TaskStatus.Received);
        }
    }

    private void Show(UITaskListCell cell, EntityTask.Data row, TaskData? record)
    {
        cell.Object.SetActive(true);
        if (TaskItemIcons.Find(icon => icon.Id == row.IconId)?.Sprite is { } picture)
            cell.Icon.Sprite = picture;
        if (cell.RewardIcon.Alive() && row.ItemList is [var item, ..] && Tables.GetItemSprite((Item)item) is { } reward)
            cell.RewardIcon.Sprite = reward;
        var finished = record?.FinishedCount ?? 0;
        cell.Content.text = row.Desc;
        float times = Math.Max(1, row.Times);
        cell.GrowProgress((finished - TaskManager.Instance.GetTaskChange().GetValueOrDefault(row.ID)) / times, finished / times, GrowSeconds);
        cell.ProgressText.text = $"({finished}/{row.Times})";
        cell.Count.text = CountText.Plus(row.ItemCount.FirstOrDefault());
    }

    private void OnRefresh(RefreshTaskViewEvent _)
    {
        Refresh();
        ShowIdle2Anim();
    }
}
