using Quorvel.CoreUtil;

namespace Quorvel.Analytics;

/// <summary>Whether somebody is signed in with the social network, and the way there.</summary>
public static class FacebookUtilityX
{
    private const string LogTag = "[FacebookUtility]";

    public static bool LoginState => CheckLogin();

    /// <summary>Null while nobody is signed in.</summary>
    public static string? FacebookId => DeviceSocialNetwork.CurrentToken?.UserId;

    public static bool CheckLogin()
    {
        var isLoggedIn = IsValid(DeviceSocialNetwork.CurrentToken);
        LogUtil.Information("{0} CheckLogin {1}, {2}", LogTag, isLoggedIn, DeviceSocialNetwork.CurrentToken?.ExpirationTime);
        return isLoggedIn;
    }

    /// <summary>Asks the player only when the last sign-in has run out.</summary>
    public static void Login(Action<string> onSuccess, Action onCanceled, Action<string> onFailed)
    {
        if (DeviceSocialNetwork.CurrentToken is { } token && IsValid(token))
        {
            LogUtil.Information(LogTag + " Login Facebook Success! AccessToken is not expired!");
            onSuccess(token.UserId);
            return;
        }
        FacebookWrapper.LogInWithDefaultPermission(result =>
        {
            if (result.Cancelled)
            {
                LogUtil.Warning(LogTag + " Login Facebook Canceled!");
                onCanceled();
            }
            else if (string.IsNullOrEmpty(result.Error) && result.AccessToken is { } fresh)
            {
                LogUtil.Information(LogTag + " Login Facebook Success!");
                onSuccess(fresh.UserId);
            }
            else
            {
                LogUtil.Error($"{LogTag} Login Facebook Failed! {result.Error}");
                onFailed(result.Error ?? "");
            }
        });
    }

    /// <summary>A desktop has no phone programs.</summary>
    public static bool JudgeHaveApp(string packageName) => false;

    private static bool IsValid(SocialToken? token) => token?.ExpirationTime > TimeUtil.UtcNow;
}
