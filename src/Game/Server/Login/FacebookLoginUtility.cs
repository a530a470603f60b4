namespace Quorvel.Login;

public static class FacebookLoginUtility
{
    private const string Tag = nameof(FacebookLoginUtility), FacebookAppIdKey = "FacebookAppIdKey";

    private static readonly SignInProvider provider = new(ELoginType.Facebook);

    /// <summary>Both from the game server: accounts are moving to another app id, and which.</summary>
    public static bool IsFBAccountMigrateEnabled { get; set; }

    public static string? FacebookAppIdFromServer { get; set; }

    /// <summary>That this program is set up with.</summary>
    public static string CurrentFacebookAppId { get; set; } = "";

    /// <summary>At the last login that succeeded.</summary>
    public static string? RecordedFacebookAppId => Preferences.Has(FacebookAppIdKey) ? Preferences.GetText(FacebookAppIdKey) : null;

    public static bool IsLoginValid() => provider.UserId is not null;

    /// <summary>Of the account that is signed in; null for none.</summary>
    public static FacebookData? GetSocialData() => provider.UserId is { } id ? new FacebookData { FacebookId = id, FacebookAppId = RecordedFacebookAppId } : null;

    /// <param name="onSuccess">The account is <see cref="GetSocialData"/>.</param>
    public static void Login(Action onSuccess, Action<string?> onCanceled, Action<string> onError) => provider.SignIn(
        _ =>
        {
            LogUtil.Information(Tag + " Login Success!");
            Preferences.SetText(FacebookAppIdKey, CurrentFacebookAppId);
            Preferences.Save();
            onSuccess();
        },
        () =>
        {
            LogUtil.Warning(Tag + " Login Canceled!");
            onCanceled(null);
        },
        error =>
        {
            LogUtil.Error(Tag + " Login Failed! " + error);
            onError(error);
        });

    public static void CheckLoginStatusOrLogin(Action<string, ISocialData> onSuccess, Action<string?> onCanceled, Action<string> onError)
    {
        if (IsLoginValid())
            Succeed();
        else
            Login(Succeed, onCanceled, onError);

        void Succeed()
        {
            var account = GetSocialData()!;
            onSuccess(account.FacebookId!, account);
        }
    }

    public static void Logout()
    {
        provider.SignOut();
        Preferences.Delete(FacebookAppIdKey);
        Preferences.Save();
    }
}
