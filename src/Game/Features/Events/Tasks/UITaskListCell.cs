using Quorvel.RedpointSystem;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Quorvel.UI;

/// <summary>A task with its progress and its reward. Subscribers take theirs by a button.</summary>
public sealed class UITaskListCell : UIListCell
{
    [Field] public Image Icon = null!;
    [Field] public UITextLocalization Count = null!;
    [Field] public UITextLocalization Content = null!;
    [Field] public UITextLocalization ProgressText = null!;
    [Field] public Slider Progress = null!;
    [Field] public SceneObject? Done;
    [Field] public SceneObject? VipClaimBtn;
    [Field] public Image? RewardIcon;

    /// <summary>The subscribers' task that the button takes the reward of.</summary>
    [Field] public int CurVipTaskType;

    [Field] private bool isVipTaskCell;

    /// <summary>1 to 3: which badge the cell has.</summary>
    [Field] private int VipTaskId;

    [Field] private SceneObject? _Redpoint;
    [Field] private UITextLocalization? _RedpointCount;

    private Tween? growth;

    /// <summary>From where the player last saw the bar. Null when it stands there still.</summary>
    public Tween? GrowProgress(float from, float to, float seconds)
    {
        growth?.Kill();
        Progress.Value = from;
        return growth = from == to ? null : Progress.ValueTo(to, seconds).OwnedBy(this);
    }

    protected override void OnStart()
    {
        if (isVipTaskCell && VipTaskId is >= 1 and <= 3)
            RedpointManager.Instance.RegisterRedpoint(RedpointType.Vip_Task1_RedPoint + VipTaskId - 1, new RedpointCell(_Redpoint, _RedpointCount));
    }

    public void OnVipClaimButtonClick()
    {
        if (!PlayerDataManager.Instance.HasSubscriptionRights)
        {
            UISubviewVIPIntroduction.OpenAsPopup();
            return;
        }
        if (PlayerDataManager.Instance.GetVipTaskDict(CurVipTaskType) is not { CurrentStatus: TaskStatus.Completed } record
            || DataEntityManager.Instance.GetVipTaskInfoData(CurVipTaskType) is not { } row)
            return;
        TamberEventManager.Raise(new TaskCompletedEvent(row, TaskForm.Vip, TaskManager.Instance.ClaimOf(TaskForm.Vip, row.ID, record.FinishedCount), record));
        AnalyticsUtility.TaskGet("VipTask", CurVipTaskType, record.FinishedCount);
    }
}
