using Quorvel;
using Quorvel.StoryUI;

/// <summary>Opens the inventory. A tutorial can pin it.</summary>
public sealed class UIInventoryMenu : UIBottomMenuBase
{
    public bool IsLockShowMode { get; private set; }

    /// <summary>What was asked for last.</summary>
    public bool State { get; private set; } = true;

    public override void OnClick()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        StoryDisplayManager.Instance.UIManager.DisplayInventoryView(shouldEndExecute: false, openFormStory: false, null);
        TamberEventManager.Raise(new OnInventoryTutorialOverEnent());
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
        base.Show();
    }

    protected override void OnEnable()
    {
        TamberEventManager.AddListener<LockShowInventoryMenuEvent>(OnLockShow);
        TamberEventManager.AddListener<UnlockShowInventoryMenuEvent>(OnUnlockShow);
    }

    protected override void OnDisable()
    {
        TamberEventManager.RemoveListener<LockShowInventoryMenuEvent>(OnLockShow);
        TamberEventManager.RemoveListener<UnlockShowInventoryMenuEvent>(OnUnlockShow);
    }

    private void OnLockShow(LockShowInventoryMenuEvent _)
    {
        IsLockShowMode = true;
        Show();
    }

    private void OnUnlockShow(UnlockShowInventoryMenuEvent _)
    {
        IsLockShowMode = false;
        if (State)
            Show();
        else
            Hide();
    }
}
