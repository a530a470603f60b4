namespace Quorvel.UI;

/// <summary>A small question or notice. What follows a button comes at the tap, while the dialog still leaves.</summary>
public sealed class UIPopCommonWarningMin : UIOrvaneAnimView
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

    private bool _exitAfterOK = true;

    /// <summary>Null when the template is missing.</summary>
    public static UIPopCommonWarningMin? Create() => WindowManager.Instance?.LoadPanel<UIPopCommonWarningMin>(nameof(UIPopCommonWarningMin));

    /// <summary>Not open yet: answers come first. An empty id keeps the template's text.</summary>
    /// <param name="exitAfterOK">False: a new answer replaces the one before.</param>
    public static UIPopCommonWarningMin? CreateView(string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool exitAfterOK = true)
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

    public void RegisterButton(Action? OK, Action? Close)
    {
        if (OK is not null)
            foreach (var button in (Button[])[okButton, okButton2])
            {
                if (!_exitAfterOK)
                    button.Clicked.RemoveAllListeners();
                button.Clicked.AddListener(OK);
            }
        if (Close is not null)
            closeButton.Clicked.AddListener(Close);
    }

    public void RefreshContentText(string contentId, IReadOnlyDictionary<string, string> param)
    {
        contentTxt.text = contentId;
        foreach (var (key, value) in param)
            contentTxt.SetParam(key, value);
        contentTxt.RefreshText();
    }

    public override void Open() => OpenWith(Manager, overlap: true, pauses: false);

    public override void Close()
    {
        base.Close();
        okButton.Interactable = okButton2.Interactable = closeButton.Interactable = false;
    }
}
