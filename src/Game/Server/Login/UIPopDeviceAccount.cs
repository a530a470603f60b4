using Quorvel.UI;

namespace Quorvel.Login;

/// <summary>Stands where a provider would ask for an account. Says that this computer only plays the provider, and takes a name.</summary>
public sealed class UIPopDeviceAccount : UIOrvaneAnimView
{
    [Field] private UITextLocalization Title = null!, Note = null!;
    [Field] private TextInput NameInput = null!;
    [Field] private Button SignInButton = null!;

    private Action<string?>? answered;

    /// <param name="answer">Comes once, also when the scene ends. Null: the player doesn't want to.</param>
    internal static void Ask(ELoginType provider, Action<string?> answer)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopDeviceAccount>(nameof(UIPopDeviceAccount)) is not { } view)
        {
            answer(null);
            return;
        }
        view.answered = answer;
        view.Title.SetParam("PROVIDER", provider.ToString(), refresh: true);
        view.Note.SetParam("PROVIDER", provider.ToString(), refresh: true);
        view.OnNameChanged();
        view.Open();
    }

    public override void Open() => OpenWith(Manager, overlap: true, pauses: false);

    /// <summary>Without a name there is nobody to sign in.</summary>
    public void OnNameChanged() => SignInButton.Interactable = !string.IsNullOrWhiteSpace(NameInput.Text);

    public void OnSignIn()
    {
        Tell(NameInput.Text.Trim());
        Close();
    }

    public override void Close()
    {
        Tell(null);
        base.Close();
    }

    protected override void OnDestroy()
    {
        Tell(null);
        base.OnDestroy();
    }

    private void Tell(string? name)
    {
        var tell = answered;
        answered = null;
        tell?.Invoke(name);
    }
}
