namespace Quorvel.UI;

/// <summary>Locks or releases the whole screen. Raise the shared ones of <see cref="FullScreenLock"/>.</summary>
public sealed class FullScreenLockEvent : TamberGameEvent
{
    public bool IsLock;
    public bool IsShowUI;

    /// <summary>Without the usual delay of the waiting sign.</summary>
    public bool ShowLoadingImediately;
}

/// <summary>For views that are played with several fingers. Who switches them on switches them off again.</summary>
public sealed class ChangeMultiTouchEvent : TamberGameEvent
{
    public bool Enable;
}

/// <summary>
/// Swallows all taps while the game waits for the server or the store. One on/off state, not a count: a single unlock frees the screen,
/// so every road back from a request raises it. Also lets only one finger count, unless a <see cref="ChangeMultiTouchEvent"/> asks for more.
/// </summary>
public sealed class FullScreenLock : Component
{
    public static readonly FullScreenLockEvent LockEventForIAP = new() { IsLock = true, IsShowUI = true, ShowLoadingImediately = true };
    public static readonly FullScreenLockEvent LockEvent = new() { IsLock = true, IsShowUI = true };
    public static readonly FullScreenLockEvent UnlockEvent = new() { IsShowUI = true };
    public static readonly FullScreenLockEvent LockWithoutUIEvent = new() { IsLock = true };

    /// <summary>Covers everything; whether its picture takes the pointer is the lock's state.</summary>
    [Field] private Button Lock = null!;

    /// <summary>The waiting sign.</summary>
    [Field] private SceneObject Chrysanthemum = null!;

    [Field] private SceneObject? ChrysanthemumRect;
    [Field] private float ChrysanthemumDelay = 2;

    private Image cover = null!;
    private Tween? delay;

    public static bool IsLocked => Scenes.FindFirst<FullScreenLock>()?.cover.TakesPointer ?? false;

    protected override void OnCreate()
    {
        cover = Lock.Get<Image>()!;
        TamberEventManager.AddListener<FullScreenLockEvent>(OnFullScreenLockEvent);
        TamberEventManager.AddListener<ChangeMultiTouchEvent>(OnChangeMultiTouchEvent);
    }

    protected override void OnDestroy()
    {
        TamberEventManager.RemoveListener<FullScreenLockEvent>(OnFullScreenLockEvent);
        TamberEventManager.RemoveListener<ChangeMultiTouchEvent>(OnChangeMultiTouchEvent);
    }

    protected override void OnStart()
    {
        if (!cover.TakesPointer)
            Chrysanthemum.SetActive(false);
        Input.IsMultiTouch = false;
    }

    private static void OnChangeMultiTouchEvent(ChangeMultiTouchEvent change) => Input.IsMultiTouch = change.Enable;

    private void OnFullScreenLockEvent(FullScreenLockEvent lockEvent)
    {
        var locked = lockEvent.IsLock;
        if (Upstairs.Game.IsSessionLost)
        {
            LogUtil.Warning("It is in session failed processing! No Lock! locked => false!");
            locked = false;
        }
        if (locked == cover.TakesPointer)
            return;

        cover.TakesPointer = locked;
        delay?.Kill();
        delay = null;
        if (!locked)
            Chrysanthemum.SetActive(false);
        else if (lockEvent is { IsShowUI: true, ShowLoadingImediately: true })
            ShowWaitingSign();
        else if (lockEvent.IsShowUI)
            delay = Tweens.Call(ChrysanthemumDelay, ShowWaitingSign).IgnoreTimeScale().OwnedBy(this);
    }

    private void ShowWaitingSign()
    {
        Chrysanthemum.SetActive(true);
        if (ChrysanthemumRect.Alive())
            Layout.RebuildNow(ChrysanthemumRect);
    }
}
