namespace Quorvel.UI;

/// <summary>What the questions and notices share: a title, a text, and one or two buttons.</summary>
public abstract class WarningDialog : UIOrvaneAnimView
{
    [Field] protected UITextLocalization titleTxt = null!;
    [Field] protected UITextLocalization contentTxt = null!;
    [Field] protected UITextLocalization okTxt = null!;
    [Field] protected UITextLocalization okTxt2 = null!;
    [Field] protected UITextLocalization closeTxt = null!;
    [Field] protected Button okButton = null!;
    [Field] protected Button okButton2 = null!;
    [Field] protected Button closeButton = null!;

    /// <summary>Holds the only button.</summary>
    [Field] protected SceneObject singleButton = null!;

    /// <summary>Holds both buttons.</summary>
    [Field] protected SceneObject doubleButton = null!;

    protected bool _exitAfterOK = true;

    /// <summary>Something follows the tap on OK, and something the other way out.</summary>
    protected bool hasAnswer, hasWayOut;

    /// <summary>A question can be declined, and a notice is read: its one button is all that is left to press.</summary>
    public override bool CanEscape => (IsQuestion ? closeButton : okButton) is { Enabled: true, Interactable: true };

    public override bool AgreesOnEscape => !IsQuestion && !hasWayOut && hasAnswer;

    private bool IsQuestion => doubleButton.ActiveSelf;

    public override void OnEscape()
    {
        if (IsQuestion || hasWayOut)
            closeButton.Clicked.Invoke();
        else
            okButton.Click();
    }

    public void RefreshContentText(string contentId, IReadOnlyDictionary<string, string> param) => Refresh(contentTxt, contentId, param);

    public void RefreshTitleText(string titleId, IReadOnlyDictionary<string, string> param) => Refresh(titleTxt, titleId, param);

    /// <summary>Null when the template, which bears the class's name, is missing.</summary>
    protected static T? Load<T>(bool isCareful = false) where T : WarningDialog => WindowManager.Instance?.LoadPanel<T>(typeof(T).Name, isCareful ? "Careful" : "");

    /// <summary>Not open yet: answers come first. An empty id keeps the template's text.</summary>
    /// <param name="isCareful">OK loses something: the other button is the gold one.</param>
    protected static T? Load<T>(string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool exitAfterOK, bool isCareful)
        where T : WarningDialog
    {
        if (Load<T>(isCareful) is not { } view)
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

    private static void Refresh(UITextLocalization label, string id, IReadOnlyDictionary<string, string> param)
    {
        label.text = id;
        foreach (var (key, value) in param)
            label.SetParam(key, value);
        label.RefreshText();
    }
}
