using Quorvel;
using Quorvel.StoryUI;

/// <summary>Opens the idea board, which keeps it out of view. A tutorial can pin it.</summary>
public sealed class UIIdeaBoardMenu : UIBottomMenuBase
{
    public bool IsLockShowMode { get; private set; }

    public bool IsLockHideMode { get; private set; }

    /// <summary>What was asked for last.</summary>
    public bool State { get; private set; } = true;

    public override void OnClick()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        StoryDisplayManager.Instance.UIManager.DisplayIdeaBoard(shouldEndExecute: false, UnlockWhenType.None, null, openFormStory: false);
        TamberEventManager.Raise(new IdeaBoardTutorialOverEvent());
    }

    public override void Hide()
    {
        State = false;
        if (!IsLockShowMode)
            base.Hide();
    }

    public override void Show()
    {
        State = true;
        if (!IsLockHideMode)
            base.Show();
    }

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<LockShowIdeaBoardMenuEvent>(OnLockShow);
        TamberEventManager.AddListener<UnlockShowIdeaBoardMenuEvent>(OnUnlockShow);
        TamberEventManager.AddListener<LockHideIdeaBoardMenuEvent>(OnLockHide);
        TamberEventManager.AddListener<UnlockHideIdeaBoardMenuEvent>(OnUnlockHide);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<LockShowIdeaBoardMenuEvent>(OnLockShow);
        TamberEventManager.RemoveListener<UnlockShowIdeaBoardMenuEvent>(OnUnlockShow);
        TamberEventManager.RemoveListener<LockHideIdeaBoardMenuEvent>(OnLockHide);
        TamberEventManager.RemoveListener<UnlockHideIdeaBoardMenuEvent>(OnUnlockHide);
    }

    private void OnLockShow(LockShowIdeaBoardMenuEvent _)
    {
        IsLockShowMode = true;
        Show();
    }

    private void OnUnlockShow(UnlockShowIdeaBoardMenuEvent _)
    {
        IsLockShowMode = false;
        ShowState();
    }

    private void OnLockHide(LockHideIdeaBoardMenuEvent _)
    {
        IsLockHideMode = true;
        Hide();
    }

    private void OnUnlockHide(UnlockHideIdeaBoardMenuEvent _)
    {
        IsLockHideMode = false;
        ShowState();
    }

    private void ShowState()
    {
        if (State)
            Show();
        else
            Hide();
    }
}
