namespace Quorvel.Login;

/// <summary>Who has signed in with a provider.</summary>
/// <param name="Token">Proves it to the game server.</param>
/// <param name="Expires">UTC.</param>
public sealed record SignedInAccount(string Id, string Name, string Token, DateTime Expires);

/// <summary>
/// Stands where a provider's own program would: the player says under which name to sign in, and this machine's game server vouches for it. A
/// server elsewhere can't know such accounts.
/// </summary>
public sealed class SignInProvider(ELoginType type)
{
    static SignInProvider() => SimpleSingletons.Add(static () => Ask = UIPopDeviceAccount.Ask);

    /// <summary>Makes an account of a name: its id, a token, and until when the game server believes it. Null: there are no such accounts here.</summary>
    public static Func<ELoginType, string, Task<(string Id, string Token, DateTime Expires)>>? Vouch { get; set; }

    /// <summary>Asks the player for a name; null for none. Developers can answer instead.</summary>
    internal static Action<ELoginType, Action<string?>> Ask { get; set; } = UIPopDeviceAccount.Ask;

    private string Key => $"SignIn_{type}";

    /// <summary>One of the three is called, in a later frame.</summary>
    public void SignIn(Action<SignedInAccount> onSuccess, Action onCanceled, Action<string> onError)
    {
        if (Vouch is not null)
            Ask(type, name =>
            {
                if (name is null)
                    MainThread.Post(onCanceled);
                else
                    _ = Enter(name, onSuccess, onError);
            });
        else
            MainThread.Post(() =>
            {
                UITipCache.Instance.AddTipsDict("SIGN_IN_NOT_HERE");
                onCanceled();
            });
    }

    /// <param name="callback">Gets whoever signed in last, without a question, in a later frame. Null: nobody.</param>
    public void Resume(Action<SignedInAccount?> callback)
    {
        if (Vouch is not null && Preferences.GetText(Key) is { Length: > 0 } name)
            _ = Enter(name, callback, _ => callback(null));
        else
            MainThread.Post(() => callback(null));
    }

    public void SignOut()
    {
        Preferences.Delete(Key);
        Preferences.Save();
    }

    private async Task Enter(string name, Action<SignedInAccount> onSuccess, Action<string> onError)
    {
        try
        {
            var (id, token, expires) = await Vouch!(type, name);
            Preferences.SetText(Key, name);
            Preferences.Save();
            MainThread.Post(() => onSuccess(new(id, name, token, expires)));
        }
        catch (Exception fault)
        {
            LogUtil.Warning($"[SignInProvider] {fault.Message}");
            MainThread.Post(() => onError("Unexpected Exception"));
        }
    }
}
