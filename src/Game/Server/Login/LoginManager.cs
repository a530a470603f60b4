using System.Security.Cryptography;
using System.Text;

namespace Quorvel.Login;

/// <summary>With which identity this device logs in.</summary>
public static class LoginManager
{
    private const string LoginTypeKey = "LoginTypeKey", IDTokenKey = "IDTokenKey", DeviceMarkKey = "DeviceMarkKey";

    private const string Tag = $"[{nameof(LoginManager)}]";

    /// <summary>Of the last login or binding; None before the first and after a logout.</summary>
    public static ELoginType RecordedLoginType
    {
        get
        {
            var type = (ELoginType)Preferences.GetInt(LoginTypeKey, (int)ELoginType.None);
            if (Enum.IsDefined(type))
                return type;
            LogUtil.Error("{0} Unknown LoginType with IntValue {1}", Tag, (int)type);
            return ELoginType.None;
        }
        set
        {
            Preferences.SetInt(LoginTypeKey, (int)value);
            Preferences.Save();
        }
    }

    /// <summary>Logs the player in again without asking the provider. Kept under this installation's key; empty when there is none.</summary>
    public static string IDToken
    {
        get => Unlock(Preferences.GetText(IDTokenKey));
        set
        {
            Preferences.SetText(IDTokenKey, Lock(value));
            Preferences.Save();
        }
    }

    /// <summary>The device id was lost since the last login and made anew: the server would take the player for another one.</summary>
    private static bool IsDeviceNew => Preferences.GetText(DeviceMarkKey) is { Length: > 0 } mark && mark != DeviceMark;

    /// <summary>Tells device ids apart, and nobody can log in with it.</summary>
    private static string DeviceMark => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(DeviceUtil.FixedDeviceId)), 0, 8);

    /// <summary>The player has come in. From now on the device leads to them.</summary>
    /// <param name="token">For the next time.</param>
    public static void Remember(string? token)
    {
        Preferences.SetText(DeviceMarkKey, DeviceMark);
        IDToken = token ?? "";
    }

    /// <param name="callback">Gets the identity to log in with, exactly once. Without an id the server's token has to do.</param>
    public static void CheckLoginState(Action<ELoginType, string?, ISocialData?> callback)
    {
        switch (RecordedLoginType)
        {
            case ELoginType.None:
                FacebookInit.EnsureFacebookInitialized(() =>
                {
                    if (FacebookLoginUtility.GetSocialData() is not { } account)
                    {
                        UseDevice();
                        return;
                    }
                    RecordedLoginType = ELoginType.Facebook;
                    callback(ELoginType.Facebook, account.FacebookId, account);
                });
                break;
            case ELoginType.Facebook:
                FacebookInit.EnsureFacebookInitialized(() =>
                    CheckFacebookLoginStatus((id, account) => callback(ELoginType.Facebook, id, account), LeaveFacebook));
                break;
            case ELoginType.Google:
                CheckGoogleLoginStatus((id, account) => callback(ELoginType.Google, id, account), _ => UseDevice());
                break;
            case ELoginType.Apple:
                CheckAppleLoginStatus((id, account) => callback(ELoginType.Apple, id, account), _ => UseDevice());
                break;
            case ELoginType.Device:
                UseDevice();
                break;
            case var type:
                LogUtil.Error("{0} CheckLoginState - Unknown LoginType {1}, use type `Device` as fallback!", Tag, type);
                UseDevice();
                break;
        }

        void LeaveFacebook(string? error, bool isCanceled)
        {
            var isMoving = FacebookLoginUtility.IsFBAccountMigrateEnabled
                && FacebookLoginUtility.FacebookAppIdFromServer != FacebookLoginUtility.CurrentFacebookAppId;
            if (!isCanceled && isMoving)
                callback(ELoginType.Facebook, null, null);
            else
                UseDevice();
        }

        void UseDevice()
        {
            if (RecordedLoginType != ELoginType.Device)
                RecordedLoginType = ELoginType.Device;
            callback(ELoginType.Device, IsDeviceNew && IDToken.Length > 0 ? null : DeviceUtil.FixedDeviceId, null);
        }
    }

    // Is the player still signed in? Else the provider asks. A success is remembered as the way to log in

    /// <param name="onError">Also told whether it was the player who ended it.</param>
    public static void CheckFacebookLoginStatus(Action<string, ISocialData> onSuccess, Action<string?, bool> onError) =>
        FacebookLoginUtility.CheckLoginStatusOrLogin(Recorded(ELoginType.Facebook, onSuccess), error => onError(error, true), error => onError(error, false));

    public static void CheckGoogleLoginStatus(Action<string, ISocialData> onSuccess, Action<string?> onError) =>
        GoogleLoginUtility.CheckLoginStatusOrLogin(Recorded(ELoginType.Google, onSuccess), () => onError(null), onError);

    public static void CheckAppleLoginStatus(Action<string, ISocialData> onSuccess, Action<string?> onError) =>
        AppleLoginUtility.CheckLoginStatusOrLogin(Recorded(ELoginType.Apple, onSuccess), () => onError(null), onError);

    /// <summary>Asks the player to sign in with a provider.</summary>
    public static void Login(ELoginType loginType, Action<ELoginType, string, ISocialData> callback, Action<ELoginType> onCanceled, Action<ELoginType, string?> onError)
    {
        switch (loginType)
        {
            case ELoginType.Facebook:
                LoginFacebook(Succeed, Cancel, Fail);
                break;
            case ELoginType.Google:
                LoginGoogle(Succeed, Cancel, Fail);
                break;
            case ELoginType.Apple:
                LoginApple(Succeed, Cancel, Fail);
                break;
            default:
                LogUtil.Error("{0} Unknown LoginType {1}", Tag, loginType);
                // Whoever asked waits for an end.
                Fail(null);
                break;
        }

        void Succeed(string id, ISocialData account) => callback(loginType, id, account);

        void Cancel() => onCanceled(loginType);

        void Fail(string? error) => onError(loginType, error);
    }

    public static void LoginFacebook(Action<string, ISocialData> callback, Action onCanceled, Action<string?> onError) =>
        FacebookLoginUtility.Login(account => callback(account.FacebookId!, account), _ => onCanceled(), onError);

    public static void LoginGoogle(Action<string, ISocialData> callback, Action onCanceled, Action<string?> onError) =>
        GoogleLoginUtility.Login(account => callback(account.GoogleId!, account), onCanceled, onError);

    public static void LoginApple(Action<string, ISocialData> callback, Action onCanceled, Action<string?> onError) =>
        AppleLoginUtility.Login(account => callback(account.AppleId!, account), onCanceled, onError);

    public static void Logout(ELoginType loginType)
    {
        switch (loginType)
        {
            case ELoginType.Facebook:
                FacebookLoginUtility.Logout();
                break;
            case ELoginType.Google:
                GoogleLoginUtility.Logout();
                break;
            case ELoginType.Apple:
                AppleLoginUtility.Logout();
                break;
            default:
                LogUtil.Error("{0} Logout Unknown LoginType for logout! {1}", Tag, loginType);
                break;
        }
    }

    private static Action<string, ISocialData> Recorded(ELoginType type, Action<string, ISocialData> onSuccess) => (id, account) =>
    {
        RecordedLoginType = type;
        onSuccess(id, account);
    };

    private static string Lock(string? text) =>
        string.IsNullOrEmpty(text) ? "" : Convert.ToBase64String(Vault.Lock(IDTokenKey, Encoding.UTF8.GetBytes(text)));

    private static string Unlock(string text)
    {
        if (text.Length == 0)
            return "";
        try
        {
            return Encoding.UTF8.GetString(Vault.Unlock(IDTokenKey, Convert.FromBase64String(text)));
        }
        catch (Exception fault) when (fault is FormatException or CryptographicException)
        {
            LogUtil.Warning($"{Tag} The token for logging in again can't be read: {fault.Message}");
            return "";
        }
    }
}
