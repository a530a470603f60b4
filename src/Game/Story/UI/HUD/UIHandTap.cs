using Quorvel;

/// <summary>Invites to tap when the reader has stopped.</summary>
public sealed class UIHandTap : Component
{
    /// <summary>Seconds without a tap.</summary>
    [Field] private float waitTime = 10;

    [Field] private SceneObject root = null!;

    /// <summary>The story waits for the reader.</summary>
    public void Resume()
    {
        Object.SetActive(true);
        StartWaitCycle();
    }

    public void Pause()
    {
        StopAllRoutines();
        Object.SetActive(false);
    }

    protected override void OnCreate() => Object.SetActive(false);

    protected override void OnEnable() => this.Listen<ClickScreenEvent>(OnClickScreen);

    private void OnClickScreen(ClickScreenEvent _) => StartWaitCycle();

    private void StartWaitCycle()
    {
        HideHandTap();
        StopAllRoutines();
        CallLater(waitTime, ShowHandTap);
    }

    private void ShowHandTap()
    {
        // Over the reader's things and at a choice no tap reads on. When the things close, the wait begins anew.
        if (root.ActiveSelf || UIBesideTitle.ShowsThings || StoryDisplayManager.Instance.UIManager is not { ScreenBtn.IsWaiting: true })
            return;
        root.SetActive(true);
        TamberEventManager.Raise(new ActiveHUDMenuEvent());
        TamberEventManager.Raise(new ShowHandTapEvent());
    }

    private void HideHandTap()
    {
        if (!root.ActiveSelf)
            return;
        root.SetActive(false);
        TamberEventManager.Raise(new DisactiveHUDMenuEvent());
        TamberEventManager.Raise(new HideHandTapEvent());
    }
}
