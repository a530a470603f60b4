using Quorvel;
using Quorvel.StoryUI;

/// <summary>Opens the idea board, which keeps it out of view.</summary>
public sealed class UIIdeaBoardMenu : UIBottomMenuBase
{
    public override void OnClick()
    {
        StoryDisplayManager.Instance.UIManager.DisplayIdeaBoard(shouldEndExecute: false, UnlockWhenType.None, null, openFormStory: false);
        TamberEventManager.Raise(new IdeaBoardTutorialOverEvent());
    }

    protected override void OnEnable()
    {
        this.Listen<LockShowIdeaBoardMenuEvent>(OnLockShow);
        this.Listen<UnlockShowIdeaBoardMenuEvent>(OnUnlockShow);
        this.Listen<LockHideIdeaBoardMenuEvent>(OnLockHide);
        this.Listen<UnlockHideIdeaBoardMenuEvent>(OnUnlockHide);
    }

    private void OnLockShow(LockShowIdeaBoardMenuEvent _) => PinInView(true);

    private void OnUnlockShow(UnlockShowIdeaBoardMenuEvent _) => PinInView(false);

    private void OnLockHide(LockHideIdeaBoardMenuEvent _) => PinOutOfView(true);

    private void OnUnlockHide(UnlockHideIdeaBoardMenuEvent _) => PinOutOfView(false);
}
