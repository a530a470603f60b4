namespace Quorvel.Login;

/// <summary>What a device remembers of the player's Apple account. Here nobody can sign in with one, so there is nothing.</summary>
public static class AppleManager
{
    public const string AppleUserIdKey = "AppleUserId";

    public static string StoredAppleUserId => Preferences.GetText(AppleUserIdKey);

    public static string StoredAppleUserFullName => Preferences.GetText(GetAppleUserFullNameKey(StoredAppleUserId));

    public static string StoredAppleUserEmail => Preferences.GetText(GetAppleUserEmailKey(StoredAppleUserId));

    public static string GetAppleUserFullNameKey(string id) => "AppleUserFullName_" + id;

    public static string GetAppleUserEmailKey(string id) => "AppleUserEmail_" + id;

    public static bool IsSupported() => false;

    /// <summary>Nobody is signed in.</summary>
    public static void Logout() { }
}
