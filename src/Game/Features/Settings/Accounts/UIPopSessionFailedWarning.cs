using Quorvel.Loading;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>The game server no longer knows this device's session: begin anew, or leave. There is only one at a time.</summary>
public sealed class UIPopSessionFailedWarning : UIOrvaneAnimView
{
    private static bool sessionFailedDisplayed;

    [Field] private Button btnOK = null!;
    [Field] private Button btnQuit = null!;

    /// <summary>Null while one is on screen.</summary>
    public static UIPopSessionFailedWarning? Create() =>
        sessionFailedDisplayed ? null : WindowManager.Instance?.LoadPanel<UIPopSessionFailedWarning>(nameof(UIPopSessionFailedWarning));

    /// <summary>The caller opens it.</summary>
    public static UIPopSessionFailedWarning? OpenView() => Create();

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Close()
    {
        base.Close();
        btnOK.Interactable = btnQuit.Interactable = false;
    }

    protected override void OnEnable()
    {
        sessionFailedDisplayed = true;
        btnOK.Interactable = btnQuit.Interactable = true;
        btnOK.Clicked.AddListener(OnBtnOKClicked);
        btnQuit.Clicked.AddListener(OnBtnQuitClicked);
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
    }

    protected override void OnDisable()
    {
        sessionFailedDisplayed = false;
        btnOK.Clicked.RemoveListener(OnBtnOKClicked);
        btnQuit.Clicked.RemoveListener(OnBtnQuitClicked);
    }

    public void OnBtnOKClicked()
    {
        LeaveAll();
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Loading);
    }

    public void OnBtnQuitClicked()
    {
        LeaveAll();
        GameLoop.Quit();
    }

    private void LeaveAll()
    {
        Close();
        StoryLoading.Instance.Stop();
        RequestManager.InSessionFailedProcessing = false;
        WindowManager.Instance?.DestroyAllWindow();
        SubviewManager.Instance?.DestroyAllWindow();
    }
}
