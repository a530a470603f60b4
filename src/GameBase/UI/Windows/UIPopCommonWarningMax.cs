namespace Quorvel.UI;

/// <summary>A question or notice with room for a long text. OK is answered at the tap.</summary>
public sealed class UIPopCommonWarningMax : WarningDialog
{
    private Action? _OkCall;
    private Action? _CloseCall;

    public static UIPopCommonWarningMax? Create() => Load<UIPopCommonWarningMax>();

    /// <param name="isCareful">OK loses something: the other button is the gold one.</param>
    public static UIPopCommonWarningMax? CreateView(string contentId, string titleId, string okId, string closeId, bool bSingleButton, bool isCareful = false) =>
        Load<UIPopCommonWarningMax>(contentId, titleId, okId, closeId, bSingleButton, exitAfterOK: true, isCareful);

    /// <param name="Close">Kept, but closing has no answer here: it only closes.</param>
    public void RegisterButton(Action? OK, Action? Close) => (_OkCall, _CloseCall, hasAnswer) = (OK, Close, OK is not null);

    public override void Open() => OpenWith(Manager, overlap: true);

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var button in (Button[])[okButton, okButton2, closeButton])
            button.Clicked.RemoveAllListeners();
        okButton.Clicked.AddListener(OnOk);
        okButton2.Clicked.AddListener(OnOk);
        closeButton.Clicked.AddListener(Close);
    }

    private void OnOk()
    {
        _OkCall?.Invoke();
        Close();
    }
}
