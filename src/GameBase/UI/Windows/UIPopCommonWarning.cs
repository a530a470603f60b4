namespace Quorvel.UI;

/// <summary>The usual question or notice. What follows a button comes when the dialog has gone.</summary>
public sealed class UIPopCommonWarning : WarningDialog
{
    private bool _isOk;
    private Action? _OkCall;
    private Action? _CloseCall;

    public static UIPopCommonWarning? Create() => Load<UIPopCommonWarning>();

    /// <param name="exitAfterOK">False: the answer to OK is called at once, not when the dialog has gone.</param>
    /// <param name="isCareful">OK loses something: the other button is the gold one.</param>
    public static UIPopCommonWarning? CreateView(
        string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool exitAfterOK = true, bool isCareful = false) =>
        Load<UIPopCommonWarning>(contentId, titleId, okId, closeId, bSingleButton, exitAfterOK, isCareful);

    public void RegisterButton(Action? OK, Action? Close) =>
        (_OkCall, _CloseCall, hasAnswer, hasWayOut) = (OK, Close, OK is not null, Close is not null);

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        (_isOk ? _OkCall : _CloseCall)?.Invoke();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.Clicked.AddListener(OnOk);
        okButton2.Clicked.AddListener(OnOk);
        closeButton.Clicked.AddListener(Close);
    }

    private void OnOk()
    {
        if (_exitAfterOK)
            _isOk = true;
        else
            _OkCall?.Invoke();
        Close();
    }
}
