namespace Quorvel.Login;

public static class FacebookLoginUtility
{
    private const string Tag = nameof(FacebookLoginUtility), FacebookAppIdKey = "FacebookAppIdKey";

    /// <summary>Both from the game server: accounts are moving to another app id, and which.</summary>
    public static bool IsFBAccountMigrateEnabled { get; set; }

    public static string? FacebookAppIdFromServer { get; set; }

    /// <summary>That this program is set up with.</summary>
    public static string CurrentFacebookAppId { get; set; } = "";

    /// <summary>At the last login that succeeded.</summary>
    public static string? RecordedFacebookAppId => Preferences.Has(FacebookAppIdKey) ? Preferences.GetText(FacebookAppIdKey) : null;

    public static bool IsLoginValid() => FacebookWrapper.IsLoggedIn();

    /// <summary>Of the account that is signed in; null for none.</summary>
    public static FacebookData? GetSocialData() => FacebookUtilityX.FacebookId is { } id ? new FacebookData { FacebookId = id, FacebookAppId = RecordedFacebookAppId } : null;

    /// <param name="onSuccess">The account is <see cref="GetSocialData"/>.</param>
    public static void Login(Action onSuccess, Action<string?> onCanceled, Action<string> onError) => FacebookWrapper.LogInWithDefaultPermission(result =>
    {
        if (result.Cancelled)
        {
            LogUtil.Warning(Tag + " Login Canceled!");
            onCanceled(null);
        }
        else if (!string.IsNullOrEmpty(result.Error))
        {
            LogUtil.Error(Tag + " Login Failed! " + result.Error);
            onError(result.Error);
        }
        else
        {
            LogUtil.Information(Tag + " Login Success!");
            Preferences.SetText(FacebookAppIdKey, CurrentFacebookAppId);
            Preferences.Save();
            onSuccess();
        }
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
        FacebookWrapper.LogOut();
        Preferences.Delete(FacebookAppIdKey);
        Preferences.Save();
    }
}
