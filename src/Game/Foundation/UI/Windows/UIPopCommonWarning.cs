namespace Quorvel.UI;

/// <summary>The usual question or notice. What follows a button comes when the dialog has gone.</summary>
public sealed class UIPopCommonWarning : UIOrvaneAnimView
{
    [Field] private UITextLocalization titleTxt = null!;
    [Field] private UITextLocalization contentTxt = null!;
    [Field] private UITextLocalization okTxt = null!;
    [Field] private UITextLocalization okTxt2 = null!;
    [Field] private UITextLocalization closeTxt = null!;
    [Field] private Button okButton = null!;
    [Field] private Button okButton2 = null!;
    [Field] private Button closeButton = null!;

    /// <summary>Holds the only button.</summary>
    [Field] private SceneObject singleButton = null!;

    /// <summary>Holds both buttons.</summary>
    [Field] private SceneObject doubleButton = null!;

    private bool _isOk;
    private bool _exitAfterOK = true;
    private Action? _OkCall;
    private Action? _CloseCall;

    /// <summary>Null when the template is missing.</summary>
    public static UIPopCommonWarning? Create() => WindowManager.Instance?.LoadPanel<UIPopCommonWarning>(nameof(UIPopCommonWarning));

    /// <summary>Not open yet: callbacks come first. An empty id keeps the template's text.</summary>
    /// <param name="exitAfterOK">False: the answer to OK is called at once, not when the dialog has gone.</param>
    public static UIPopCommonWarning? CreateView(string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool exitAfterOK = true)
    {
        if (Create() is not { } view)
            return null;
        view.contentTxt.text = contentId;
        if (titleId.Length > 0)
            view.titleTxt.text = titleId;
        if (okId.Length > 0)
            view.okTxt.text = view.okTxt2.text = okId;
        if (closeId.Length > 0)
            view.closeTxt.text = closeId;
        view.singleButton.SetActive(bSingleButton);
        view.doubleButton.SetActive(!bSingleButton);
        view._exitAfterOK = exitAfterOK;
        return view;
    }

    public void RegisterButton(Action? OK, Action? Close) => (_OkCall, _CloseCall) = (OK, Close);

    public void RefreshContentText(string contentId, IReadOnlyDictionary<string, string> param)
    {
        contentTxt.text = contentId;
        foreach (var (key, value) in param)
            contentTxt.SetParam(key, value);
        contentTxt.RefreshText();
    }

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
