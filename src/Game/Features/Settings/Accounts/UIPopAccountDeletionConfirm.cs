namespace Quorvel.UI;

/// <summary>Asks once whether the account may really go. The answer comes when the dialog has gone.</summary>
public sealed class UIPopAccountDeletionConfirm : UIOrvaneAnimView
{
    [Field] private Button okButton = null!;
    [Field] private Button closeButton = null!;

    private bool _isConfirm;
    private Action? _onConfirm, _onCancel;

    /// <summary>Not open yet: answers come first.</summary>
    public static UIPopAccountDeletionConfirm? OpenView() => WindowManager.Instance?.LoadPanel<UIPopAccountDeletionConfirm>(nameof(UIPopAccountDeletionConfirm));

    public void RegisterButton(Action? confirm, Action? cancel) => (_onConfirm, _onCancel) = (confirm, cancel);

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.Clicked.AddListener(() => CloseWith(true));
        closeButton.Clicked.AddListener(() => CloseWith(false));
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        (_isConfirm ? _onConfirm : _onCancel)?.Invoke();
    }

    private void CloseWith(bool isConfirm)
    {
        _isConfirm = isConfirm;
        Close();
    }
}
