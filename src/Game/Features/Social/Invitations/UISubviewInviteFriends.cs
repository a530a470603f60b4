using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player's code, the friends who came by it, and what they bring.</summary>
public sealed class UISubviewInviteFriends : UIOrvaneAnimView
{
    private const string CodeTip = "CODE_COPY_TIP";

    [Field] private UICommentLoading UILoading = null!;
    [Field] private SceneObject ProgressContent = null!;
    [Field] private UITextLocalization FriendsText = null!, CodeText = null!;
    [Field] private Image ProgressSlider = null!;
    [Field] private List<UIInviteFriendsProgressCell> ProgressCellList = [];
    [Field] private List<UIInviteFriendsTaskCell> TaskCellList = [];

    private string Code = "";
    private int curProgress;
    private bool IsWaitingResponse;

    private static InviteFriendsManager Friends => InviteFriendsManager.Instance;

    private static List<Config.EntityInviteFriendsProgress.Data> Steps => DataEntityManager.Instance.InviteFriendsProgress;

    /// <summary>How much of the line below the gifts is full: each gift has an equal part of it.</summary>
    /// <param name="steps">Friends for each gift, rising.</param>
    public static float FillOf(IReadOnlyList<int> steps, int progress)
    {
        var (fill, before) = (0f, 0);
        foreach (var step in steps)
        {
            if (progress >= step)
                fill += 1f / steps.Count;
            else if (progress > before)
                fill += 1f / steps.Count * (progress - before) / (step - before);
            before = step;
        }
        return fill;
    }

    public override void Show()
    {
        base.Show();
        TamberEventManager.Raise(new HideTopBarEvent());
        TamberEventManager.Raise(new DisactiveLogoEvent());
        IsWaitingResponse = true;
        ShowCode();
        Refresh();
        Friends.RequestGetInvitationDetail(() =>
        {
            if (!this.Alive())
                return;
            curProgress = Friends.GetInviteProgress();
            ShowCode();
            Refresh();
            AnalyticsUtility.InviteFriends(curProgress,
                Friends.GetInviteTaskProgress(1), Friends.GetInviteTaskProgress(2), Friends.GetInviteTaskProgress(3), Friends.GetInviteTaskProgress(4));
            EndWaiting();
        }, EndWaiting);
    }

    public override void PostShow()
    {
        base.PostShow();
        if (IsWaitingResponse)
            UILoading.SetStatus(true, false);
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowStatusEvent());
        TamberEventManager.Raise(new ActiveLogoEvent());
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public override void Resume()
    {
        base.Resume();
        TamberEventManager.Raise(new HideLogoEvent());
        TamberEventManager.Raise(new HideTopBarEvent());
    }

    public void OnHelpButton() => Open(nameof(UIPopInviteTip));

    public void OnFriendsButton() => Open(nameof(UIPopInviteFriend));

    public void OnInviteButton() => Open(nameof(UIPopInviteShare));

    public void OnCopyButton()
    {
        Platform.Current.Clipboard = Code;
        UITipCache.Instance.AddTipsDict(UIInviteText.Choose(CodeTip));
    }

    internal static void Open(string popup) => WindowManager.Instance?.LoadPanel<UIBaseAnimationView>(popup)?.Open();

    private void ShowCode()
    {
        Code = PlayerDataManager.Instance.InvitationCode;
        CodeText.text = Code;
    }

    private void Refresh()
    {
        RefresProgress();
        RefresTask();
    }

    private void RefresProgress()
    {
        FriendsText.SetParam("COUNT", $"{curProgress}");
        FriendsText.SetParam("TOTAL", $"{DataEntityManager.Instance.ProgressMax}", refresh: true);
        for (var i = 0; i < Steps.Count; i++)
            CellList.At(ProgressCellList, i).Init(Steps[i], curProgress);
        CellList.HideFrom(ProgressCellList, Steps.Count);
        ProgressSlider.FillAmount = FillOf([.. Steps.Select(static step => step.Progress)], curProgress);
        Layout.RebuildNow(ProgressContent);
    }

    private void RefresTask()
    {
        foreach (var cell in TaskCellList)
            // All others are about what friends buy.
            if ((!GameServerAddress.IsShared || cell.TaskId == (int)InviteTaskType.Login_And_Enter_The_Code)
                && DataEntityManager.Instance.InviteFriendsTask.Find(task => task.ID == cell.TaskId) is { } task)
                cell.Init(task);
            else
                cell.Hide();
    }

    private void EndWaiting()
    {
        if (!this.Alive())
            return;
        UILoading.SetStatus(false, false);
        IsWaitingResponse = false;
    }
}
