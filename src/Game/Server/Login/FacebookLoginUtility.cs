using Quorvel.CoreUtil;

namespace Quorvel.Login;

public static class FacebookLoginUtility
{
    private const string Tag = nameof(FacebookLoginUtility), FacebookAppIdKey = "FacebookAppIdKey";

    /// <summary>From the game server, as is the next: whether accounts are moving to another app id, and to which.</summary>
    public static bool IsFBAccountMigrateEnabled { get; set; }

    public static string? FacebookAppIdFromServer { get; set; }

    /// <summary>The app id that this program is set up with.</summary>
    public static string CurrentFacebookAppId { get; set; } = "";

    /// <summary>The app id at the last login that succeeded.</summary>
    public static string? RecordedFacebookAppId => Preferences.Has(FacebookAppIdKey) ? Preferences.GetText(FacebookAppIdKey) : null;

    public static bool IsLoginValid()
    {
        if (DeviceSocialNetwork.CurrentToken is not { } token)
        {
            LogUtil.Information(Tag + " IsLoginValid - No AccessToken found!");
            return false;
        }
        LogUtil.Information("{0} IsLoginValid - AccessToken: {1}/{2}", Tag, token.UserId, token.ExpirationTime);
        return token.ExpirationTime > TimeUtil.UtcNow;
    }

    /// <summary>Of the account that is signed in; null for none.</summary>
    public static FacebookData? GetSocialData() => IsLoginValid() ? DataOf(DeviceSocialNetwork.CurrentToken!) : null;

    public static void Login(Action<FacebookData> onSuccess, Action<string?> onCanceled, Action<string> onError) => FacebookWrapper.LogInWithDefaultPermission(result =>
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
            onSuccess(DataOf(result.AccessToken!));
        }
    });

    public static void CheckLoginStatusOrLogin(Action<string, ISocialData> onSuccess, Action<string?> onCanceled, Action<string> onError)
    {
        if (GetSocialData() is { } known)
            Succeed(known);
        else
            Login(Succeed, onCanceled, onError);

        void Succeed(FacebookData account) => onSuccess(account.FacebookId!, account);
    }

    public static void Logout()
    {
        FacebookWrapper.LogOut();
        Preferences.Delete(FacebookAppIdKey);
        Preferences.Save();
    }

    private static FacebookData DataOf(SocialToken token) => new() { FacebookId = token.UserId, AccessToken = token.TokenString, FacebookAppId = RecordedFacebookAppId };
}
