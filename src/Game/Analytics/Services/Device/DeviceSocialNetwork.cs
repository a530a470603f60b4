using System.Text.Json.Nodes;
using Quorvel.Login;

namespace Quorvel.Analytics;

/// <param name="ExpirationTime">UTC.</param>
public sealed record SocialToken(string UserId, DateTime ExpirationTime, string TokenString);

/// <summary>How a sign-in with the social network ended. One of the three counts, in this order.</summary>
public sealed record SocialLoginResult(bool Cancelled, string? Error, SocialToken? AccessToken);

/// <summary>What the social network answered.</summary>
/// <param name="PostId">Of a link that was shared.</param>
public sealed record SocialResult(bool Cancelled, string? Error, string RawResult = "", string PostId = "");

/// <summary>
/// Stands where the client of the social network would. It knows who signed in with <see cref="SignInProvider"/>, by name, and shows no dialogs of its own:
/// players who share or invite hear that it was canceled.
/// </summary>
internal static class DeviceSocialNetwork
{
    private const string Service = "social", GetMethod = "GET";

    private static readonly SignInProvider Provider = new(ELoginType.Facebook);

    private static SignedInAccount? account;

    static DeviceSocialNetwork() => SimpleSingletons.Add(static () => (IsInitialized, IsAvailable, Person, account) = (false, true, null, null));

    public static bool IsInitialized { get; private set; }

    /// <summary>For developers: false = the network never answers.</summary>
    public static bool IsAvailable { get; set; } = true;

    /// <summary>For developers: what the network answers about whoever is signed in, in place of the truth.</summary>
    public static string? Person { get; set; }

    public static SocialToken? CurrentToken => account is null ? null : new SocialToken(account.Id, account.Expires, account.Token);

    /// <summary>Whoever signed in last is still signed in when the network is ready.</summary>
    public static void Init(Action onInit)
    {
        ServiceJournal.Write(Service, "init");
        Provider.Resume(known =>
        {
            if (!IsAvailable)
                return;
            (account, IsInitialized) = (known, true);
            onInit();
        });
    }

    public static void ActivateApp() => ServiceJournal.Write(Service, "activateApp");

    public static void LogIn(string kind, IEnumerable<string> permissions, Action<SocialLoginResult> callback)
    {
        ServiceJournal.Write(Service, "logIn", values: [new("kind", kind), new("permissions", string.Join(',', permissions))]);
        Provider.SignIn(
            known =>
            {
                account = known;
                callback(new(false, null, CurrentToken));
            },
            () => callback(new(true, null, null)), error => callback(new(false, error, null)));
    }

    public static void LogOut()
    {
        ServiceJournal.Write(Service, "logOut");
        account = null;
        Provider.SignOut();
    }

    public static void Query(string query, Action<SocialResult> callback)
    {
        ServiceJournal.Write(Service, "query", values: [new("method", GetMethod), new("query", query)]);
        MainThread.Post(() => callback(account is null ? new(false, "Nobody is signed in.")
            : new(false, null, Person ?? new JsonObject { ["id"] = account.Id, ["name"] = account.Name }.ToJsonString())));
    }

    public static void AppRequest(string title, string message, IEnumerable<string>? recipients, string? filter, Action<SocialResult> callback)
    {
        ServiceJournal.Write(Service, "appRequest", values:
            [new("title", title), new("message", message), new("to", string.Join(',', recipients ?? [])), new("filter", filter)]);
        MainThread.Post(() => callback(new(true, null)));
    }

    /// <param name="photo">Empty for none.</param>
    public static void ShareLink(string link, string title, string description, string photo, Action<SocialResult> callback)
    {
        ServiceJournal.Write(Service, "share", values:
            [new("link", OrvaneDeeplinkReceiver.WithoutQuery(link)), new("title", title), new("description", description), new("photo", photo)]);
        MainThread.Post(() => callback(new(true, null)));
    }
}
