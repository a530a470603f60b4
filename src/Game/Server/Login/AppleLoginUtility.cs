namespace Quorvel.Login;

/// <summary>Nobody can sign in with Apple on this platform: each try ends with an error.</summary>
public static class AppleLoginUtility
{
    public static bool IsSupported() => AppleManager.IsSupported();

    public static void Login(Action<AppleData> onSuccess, Action onCanceled, Action<string> onError) => onError("Apple sign-in is not supported here.");

    /// <summary>Without asking the player.</summary>
    public static void AttemptQuickLogin(Action<AppleData> onSuccess, Action onCanceled, Action<string> onError) => Login(onSuccess, onCanceled, onError);

    public static void CheckLoginStatusOrLogin(Action<string, ISocialData> onSuccess, Action onCanceled, Action<string> onError) => onError("No Apple ID found Locally!");

    public static void Logout() => AppleManager.Logout();
}
