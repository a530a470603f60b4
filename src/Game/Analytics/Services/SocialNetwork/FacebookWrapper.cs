namespace Quorvel.Analytics;

/// <summary>Calls to the social network. Each answer comes once, in a later frame.</summary>
public static class FacebookWrapper
{
    private static readonly string[] defaultPermissions = ["public_profile", "gaming_profile", "gaming_user_picture", "email"];

    public static bool IsLoggedIn() => DeviceSocialNetwork.CurrentToken is not null;

    public static void InitSDK(Action onInit) => DeviceSocialNetwork.Init(onInit);

    public static void LogInWithDefaultPermission(Action<SocialLoginResult> callback) => LogInWithPermission(defaultPermissions, callback);

    public static void LogInWithPermission(IEnumerable<string> permissions, Action<SocialLoginResult> callback) =>
        DeviceSocialNetwork.LogIn("read", permissions, callback);

    public static void LogInWithPublishPermission(IEnumerable<string> permissions, Action<SocialLoginResult> callback) =>
        DeviceSocialNetwork.LogIn("publish", permissions, callback);

    public static void LogOut() => DeviceSocialNetwork.LogOut();

    public static void GetFacebookInfo(string query, Action<SocialResult> callback) => DeviceSocialNetwork.Query(query, callback);

    public static void GetBasicFacebookInfo(string facebookID, Action<SocialResult> callback) =>
        GetFacebookInfo($"/{facebookID}/?fields=name,id,picture.type(normal)", callback);

    /// <summary>Of whoever is signed in. The client adds the token itself: in the query it would stand in every log on its way.</summary>
    public static void GetBasicSelfInfo(Action<SocialResult> callback) => GetFacebookInfo("/me?fields=id,name,email,picture", callback);

    public static void GetFriendsInfo(Action<SocialResult> callback) => GetFacebookInfo("me/friends?fields=name,id,picture.type(normal)&limit=5000", callback);

    public static void GetInvitableFriendsInfo(Action<SocialResult> callback) =>
        GetFacebookInfo("/me/invitable_friends?fields=name,id,picture.type(normal)&limit=5000", callback);

    public static void InviteFriends(IEnumerable<string> recipients, string title, string content, Action<SocialResult> callback) =>
        DeviceSocialNetwork.AppRequest(title, content, recipients, null, callback);

    /// <summary>To friends who play already.</summary>
    public static void ShareInformation(string title, string content, Action<SocialResult> callback) =>
        DeviceSocialNetwork.AppRequest(title, content, null, "app_users", callback);

    public static void ShareApp(string title, string content, string contentUri, string photoUri, Action<SocialResult> callback) =>
        DeviceSocialNetwork.ShareLink(contentUri, title, content, photoUri, callback);

    public static bool ResultValid(SocialResult result) => string.IsNullOrEmpty(result.Error) && result.RawResult.Length > 0;
}

public static class FacebookShareUtility
{
    /// <summary>Lets the player post a link.</summary>
    /// <param name="onSuccess">Gets the id of the post.</param>
    public static void ShareLink(string url, Action<string>? onSuccess = null, Action<string>? onError = null, Action? onCanceled = null) =>
        DeviceSocialNetwork.ShareLink(url, "", "", "", result =>
        {
            if (result.Cancelled)
                onCanceled?.Invoke();
            else if (string.IsNullOrEmpty(result.Error))
                onSuccess?.Invoke(result.PostId);
            else
                onError?.Invoke(result.Error);
        });
}

/// <summary>The social network's adverts.</summary>
public static class AudienceNetworkWrapper
{
    /// <summary>As the advert network publishes them for platforms that ask.</summary>
    public static readonly string[] SKAdNetworkIdentifiers = ["v9wttpbfk9.skadnetwork", "n38lu8286q.skadnetwork"];

    public static void InitAudienceNetwork() => ServiceJournal.Write("social", "initAdverts");

    /// <summary>This platform has no such switch.</summary>
    public static void SetAdvertiserTrackingEnabled(bool enabled) { }
}
