namespace Quorvel.Login;

/// <summary>How the next sign-in with a provider ends.</summary>
public enum SignInOutcome
{
    Canceled,
    Success,
    Failed,
}

/// <summary>
/// Stands where a provider's own program would: no account of this machine can be asked for. Players who try hear so; developers choose
/// another end.
/// </summary>
internal sealed class SignInProvider(ELoginType type)
{
    private string Key => $"SignIn_{type}";

    public static SignInOutcome Outcome { get; set; }

    /// <summary>The account that is signed in; null for none.</summary>
    public string? UserId => Preferences.GetText(Key) is { Length: > 0 } id ? id : null;

    /// <summary>One of the three is called, in a later frame.</summary>
    public void SignIn(Action<string> onSuccess, Action onCanceled, Action<string> onError)
    {
        var outcome = Outcome;
        MainThread.Post(() =>
        {
            switch (outcome)
            {
                case SignInOutcome.Success:
                    var id = UserId ?? $"{type}_{DeviceUtil.FixedDeviceId}";
                    Preferences.SetText(Key, id);
                    Preferences.Save();
                    onSuccess(id);
                    break;
                case SignInOutcome.Failed:
                    onError("Unknown Error");
                    break;
                default:
                    UITipCache.Instance.AddTipsDict("SIGN_IN_NOT_HERE");
                    onCanceled();
                    break;
            }
        });
    }

    public void SignOut()
    {
        Preferences.Delete(Key);
        Preferences.Save();
    }
}
