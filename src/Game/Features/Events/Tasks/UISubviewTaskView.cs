using Quorvel.CoreUtil;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.UI;

/// <summary>The picture of a task.</summary>
public sealed class DailyTaskIcon
{
    [Field] public DailyTaskType Type;
    [Field] public Sprite? Icon;
}

/// <summary>The tasks of the day that are still to do, with the time until there are new ones.</summary>
public sealed class UISubviewTaskView : UIListSubview
{
    private const string CLOSE_IN_ANIM_NAME = "closeIn", CLOSE_OUT_ANIM_NAME = "closeOut";

    [Field] private UITaskListCell List = null!;
    [Field] private List<DailyTaskIcon> DailyIconList = [];
    [Field] private UITextLocalization CountDownText = null!;
    [Field] private UITextLocalization FinishAllCountDownText = null!;
    [Field] private Animator? Anim;

    /// <summary>Seconds that a bar takes to grow at least, and for its whole length.</summary>
    [Field] private float InAnimTime = 0.5f, GrowSpeed = 10;

    [Field] private Curve? GrowCurve;
    [Field] private SceneObject TaskListGroup = null!;
    [Field] private SceneObject FinishAllGroup = null!;
    [Field] private float TaskAnimDelay;
    [Field] private float TaskAnimInterval = 0.1f;

    private readonly List<UITaskListCell> TaskList = [];
    private DateTime finishTime;
    private long secondsLeft;
    private int count;

    protected override void OnStart()
    {
        TamberEventManager.Raise(new ChangeTaskStateEvent(true));
        TaskManager.Instance.PayWhatIsDue();
        FitScreen();
        RefreshView();
        ShowInAnim();
    }

    protected override void OnEnable()
    {
        this.Listen<ShowCloseBtnEvent>(OnShowCloseBtn);
        this.Listen<HideCloseBtnEvent>(OnHideCloseBtn);
        this.Listen<RefreshTaskViewEvent>(OnRefreshTaskView);
    }

    public override void Close()
    {
        // First: a page below that has its way back there takes the logo away again.
        TamberEventManager.Raise(new ShowLogoEvent());
        base.Close();
        TamberEventManager.Raise(new ChangeTaskStateEvent(false));
    }

    public void RefreshView()
    {
        TamberEventManager.Raise(new HideLogoEvent());
        RefreshDailyTask();
    }

    public void RefreshDailyTask()
    {
        ClearAllTask();
        finishTime = TimeUtil.UtcNow.Date.AddDays(1);
        ShowTime();
        count = 0;
        foreach (var row in DataEntityManager.Instance.GetDailyTaskInfoList().Values)
            if (row.Enabled && PlayerDataManager.Instance.GetDailyTaskDict(row.ID) is { CurrentStatus: TaskStatus.Ongoing } record)
                Show(CellList.At(TaskList, List, count++), row, record);
        TaskListGroup.SetActive(count > 0);
        FinishAllGroup.SetActive(count == 0);
        TaskManager.Instance.ClearTaskChange();
        SetBottomUnsafeArea();
    }

    public void ShowInAnim()
    {
        for (var i = 0; i < count; i++)
            TaskList[i].ShowInAnim(TaskAnimDelay + TaskAnimInterval * i);
    }

    public void ShowIdle2Anim()
    {
        for (var i = 0; i < count; i++)
            TaskList[i].ShowIdle2Anim();
    }

    public void ClearAllTask()
    {
        List.Object.SetActive(false);
        foreach (var cell in TaskList)
            cell.Object.SetActive(false);
    }

    protected override void OnUpdate()
    {
        var left = finishTime - TimeUtil.UtcNow;
        if (left > TimeSpan.Zero)
        {
            if ((long)left.TotalSeconds != secondsLeft)
                ShowTime();
            return;
        }
        TaskManager.Instance.RefreshTask();
        RefreshDailyTask();
        ShowIdle2Anim();
    }

    private void ShowTime()
    {
        secondsLeft = Math.Max(0, (long)(finishTime - TimeUtil.UtcNow).TotalSeconds);
        CountDownText.text = FinishAllCountDownText.text = ActivitiesManager.Clock(secondsLeft);
    }

    private void Show(UITaskListCell cell, EntityTask.Data row, TaskData record)
    {
        if (DailyIconList.Find(icon => (int)icon.Type == row.TaskType)?.Icon is { } icon)
            cell.Icon.Sprite = icon;
        cell.Content.text = row.Desc;
        cell.Progress.Object.SetActive(true);
        cell.Done?.SetActive(false);
        var times = Math.Max(1, record.Times);
        var change = TaskManager.Instance.GetTaskChange().GetValueOrDefault(row.ID) / (float)times;
        var target = record.FinishedCount / (float)times;
        var growth = cell.GrowProgress(target - change, target, Math.Abs(change) * GrowSpeed + InAnimTime);
        if (GrowCurve is not null)
            growth?.Ease(GrowCurve);
        cell.ProgressText.text = $"({record.FinishedCount}/{record.Times})";
        cell.Count.text = CountText.Plus(row.ItemCount.FirstOrDefault());
        if (cell.RewardIcon.Alive() && row.ItemList is [var item, ..] && DataEntityManager.Instance.GetItemSprite((Item)item) is { } picture)
            cell.RewardIcon.Sprite = picture;
    }

    private void OnShowCloseBtn(ShowCloseBtnEvent _) => Play(CLOSE_IN_ANIM_NAME);

    private void OnHideCloseBtn(HideCloseBtnEvent _) => Play(CLOSE_OUT_ANIM_NAME);

    private void Play(string state)
    {
        if (Anim.Alive())
            Anim.Play(state);
    }

    private void OnRefreshTaskView(RefreshTaskViewEvent _)
    {
        RefreshView();
        ShowIdle2Anim();
    }
}
