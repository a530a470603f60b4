using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel;

/// <summary>Which manager a view opens with.</summary>
public enum PopType
{
    /// <summary>Stacks over the open subview.</summary>
    Subview,

    /// <summary>Waits until no popup is open.</summary>
    Common,
}

/// <summary>
/// Base of every popup and subview. A manager loads it, the caller sets it up and calls <see cref="Open"/>; the manager says when it shows,
/// pauses and resumes. <see cref="PostClose"/>, after the exit animation, destroys it: overriding views call back their caller there.
/// </summary>
public abstract class UIBaseAnimationView : Component
{
    [Field] protected PopType _popType;
    [Field] protected TopBarState _topBarState;

    /// <summary>The dimming behind the view.</summary>
    [Field] protected Image? displayMask;

    [Field] protected Button? btnClose;

    /// <summary>Of a question: the answer that changes nothing. The key that leads back taps it.</summary>
    [Field] protected Button? btnEscape;

    /// <summary>Of a view that is there to be written in: what the player types goes here at once.</summary>
    [Field] protected TextInput? firstInput;

    /// <summary>A tap beside the popup closes it.</summary>
    [Field] protected bool closeWhenClickBlankArea;

    protected readonly TweenRecorder _tweenRecorder = new();

    /// <summary>The view's own object.</summary>
    protected SceneObject me = null!;

    protected WindowInfo? _windowInfo;
    private Button[] buttons = [];

    /// <summary>Takes all taps while the view comes and while it leaves.</summary>
    private UnreadShield? shield;

    private double shownAt;
    private WindowManager? openedBy;

    public PopType PopType
    {
        get => _popType;
        set => _popType = value;
    }

    /// <summary>Until then no tap is meant for the view.</summary>
    protected virtual float UnreadSeconds => Arrival.UnreadSeconds;

    /// <summary>A full-screen page among the popups: those that it opens come at once.</summary>
    internal bool IsPage { get; set; }

    protected WindowManager? Manager => _popType == PopType.Common ? WindowManager.Instance : SubviewManager.Instance;

    protected override void OnCreate()
    {
        me = Object;
        buttons = [.. Object.GetAllInChildren<Button>()];
        btnClose?.Clicked.AddListener(Close);
    }

    protected override void OnDestroy()
    {
        btnClose?.Clicked.RemoveAllListeners();
        // Torn down without having been closed: the views that wait for it still get their turn.
        TellManagerClosed();
    }

    public virtual void Show()
    {
        me.SetActive(true);
        me.SetAsLastSibling();
        if (IsPassing)
            return;
        shownAt = Time.Now;
        RaiseShield();
        firstInput?.Activate();
        PlaceTopBar();
    }

    public void ChangePopType(PopType type) => PopType = type;

    public virtual void Open() => OpenWith(Manager, overlap: _popType == PopType.Subview);

    /// <summary>Over whatever is open, at once.</summary>
    public void PopOpen()
    {
        if (_popType == PopType.Subview)
            Open();
        else
            OpenWith(WindowManager.Instance, overlap: true);
    }

    /// <summary>For views that choose another manager or way of stacking.</summary>
    protected void OpenWith(WindowManager? manager, bool overlap, bool pauses = true)
    {
        // Torn down before it came: it would never tell the manager that it has closed.
        if (!this.Alive())
            return;
        _windowInfo = new WindowInfo(GetType().Name, Show, Close, pauses ? Pause : null, pauses ? Resume : PlaceTopBar);
        openedBy = manager;
        manager?.ApplyToOpen(_windowInfo, overlap);
    }

    /// <summary>The entry animation begins.</summary>
    public virtual void PreShow() { }

    /// <summary>The entry animation has ended. A view without one still waits until it can have been read.</summary>
    public virtual void PostShow()
    {
        DropShieldWhenRead();
        if (_popType == PopType.Common && closeWhenClickBlankArea && displayMask.Alive() && displayMask.Get<Button>() is { } blank)
        {
            blank.Clicked.RemoveAllListeners();
            blank.Clicked.AddListener(Close);
        }
        if (btnClose.Alive())
            btnClose.Interactable = true;
    }

    /// <summary>Tells the manager, which brings on the next view at once, and stops all taps while this one plays its exit.</summary>
    public virtual void Close()
    {
        if (!this.Alive())
            return;
        DisableAllButtons();
        TellManagerClosed();
        if (btnClose.Alive())
            btnClose.Interactable = false;
        if (me.Alive() && !IsPassing)
            RaiseShield();
    }

    /// <summary>The exit animation begins.</summary>
    public virtual void PreClose() { }

    /// <summary>The exit animation has ended: the view goes. Harmless when it comes twice.</summary>
    public virtual void PostClose()
    {
        if (!me.Alive())
            return;
        me.SetActive(false);
        _tweenRecorder.KillAllTweens();
        me.Destroy();
    }

    public virtual void Resume()
    {
        // Below a tip the player may be writing.
        if (Focus.TextPlace is null)
            firstInput?.Activate();
        PlaceTopBar();
    }

    public virtual void Pause() { }

    public virtual void FastDestroy() { }

    /// <summary>A tip that goes by itself: it takes neither taps nor the way back from the view below, and the balances stay above or below that one.</summary>
    public virtual bool IsPassing => false;

    /// <summary>The key that leads back was pressed, and <see cref="CanEscape"/> allows it.</summary>
    public virtual void OnEscape()
    {
        if (btnEscape.Alive())
            btnEscape.Click();
        else
            Close();
    }

    /// <summary>Only what the player could also tap away: somebody waits for the answer to everything else.</summary>
    public virtual bool CanEscape => (btnEscape ?? btnClose) is { Enabled: true, Interactable: true } way && way.Alive() && way.Object.ActiveInHierarchy;

    /// <summary>Escape would agree to something here, since there is nothing else to press.</summary>
    public virtual bool AgreesOnEscape => false;

    /// <summary>They stay as they look and no longer react.</summary>
    public virtual void DisableAllButtons() => SwitchButtons(false);

    public virtual void EnableAllButtons() => SwitchButtons(true);

    /// <summary>The tween ends with the view.</summary>
    public void RecordTween(Tween? tween) => _tweenRecorder.RecordTween(tween);

    /// <summary>Where it belongs as long as this view is on top.</summary>
    private void PlaceTopBar() => TamberEventManager.Raise(new ChangeTopBarStateEvent(_topBarState));

    private void TellManagerClosed()
    {
        if (openedBy.Alive())
            openedBy.TellClosed(_windowInfo);
    }

    private void SwitchButtons(bool enabled)
    {
        foreach (var button in buttons)
            // One that rests doesn't react anyway. Switched off it would light up.
            if (button.Alive() && (enabled || button.Interactable))
                button.Enabled = enabled;
    }

    /// <summary>Something else comes where the player has just tapped: that counts as unread, too.</summary>
    protected void ShieldWhatChanges()
    {
        shownAt = Time.Now;
        RaiseShield();
        DropShieldWhenRead();
    }

    private void DropShieldWhenRead() => shield?.CameAt = shownAt;

    protected void DropShield() => shield?.Object.Destroy();

    /// <summary>Until it is told to drop.</summary>
    private void RaiseShield()
    {
        shield = UnreadShield.Raise(me);
        shield.UnreadSeconds = UnreadSeconds;
        shield.WaitsForPause = Upstairs.Game.Scene == ESceneType.Story;
    }
}
