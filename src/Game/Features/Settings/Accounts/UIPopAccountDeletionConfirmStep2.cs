namespace Quorvel.UI;

/// <summary>Has the player type a word before the account goes. It stays open while the server answers, for another try.</summary>
public sealed class UIPopAccountDeletionConfirmStep2 : UIOrvaneAnimView
{
    [Field] private Button okButton = null!;
    [Field] private Button closeButton = null!;
    [Field] private TextInput consentTextInput = null!;

    /// <summary>Shows what was typed.</summary>
    [Field] private Label consentText = null!;

    private bool _isConfirm;
    private Action<string?>? _onConfirm;
    private Action? _onCancel;
    private string? consent;

    /// <summary>Not open yet: answers come first.</summary>
    public static UIPopAccountDeletionConfirmStep2? OpenView() =>
        WindowManager.Instance?.LoadPanel<UIPopAccountDeletionConfirmStep2>(nameof(UIPopAccountDeletionConfirmStep2));

    /// <param name="confirm">Gets the typed text, null when there is none.</param>
    public void RegisterButton(Action<string?>? confirm, Action? cancel) => (_onConfirm, _onCancel) = (confirm, cancel);

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    protected override void OnCreate()
    {
        base.OnCreate();
        consentTextInput.Changed.AddListener(typed => consentText.Text = consent = typed);
        closeButton.Clicked.AddListener(() =>
        {
            _isConfirm = false;
            Close();
        });
        okButton.Clicked.AddListener(() =>
        {
            _isConfirm = true;
            _onConfirm?.Invoke(consent);
        });
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        if (!_isConfirm)
            _onCancel?.Invoke();
    }
}
