using Quorvel;
using Quorvel.StoryUI;

/// <summary>Opens the inventory.</summary>
public sealed class UIInventoryMenu : UIBottomMenuBase
{
    public override void OnClick()
    {
        StoryDisplayManager.Instance.UIManager.DisplayInventoryView(shouldEndExecute: false, openFormStory: false, null);
        TamberEventManager.Raise(new OnInventoryTutorialOverEnent());
    }

    protected override void OnEnable()
    {
        this.Listen<LockShowInventoryMenuEvent>(OnLockShow);
        this.Listen<UnlockShowInventoryMenuEvent>(OnUnlockShow);
    }

    private void OnLockShow(LockShowInventoryMenuEvent _) => PinInView(true);

    private void OnUnlockShow(UnlockShowInventoryMenuEvent _) => PinInView(false);
}
