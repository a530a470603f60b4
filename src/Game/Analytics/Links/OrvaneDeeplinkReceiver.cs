namespace Quorvel.Analytics;

/// <param name="parameters">Of the link's query, as they stand in it.</param>
public delegate void DeeplinkActivatedHandler(Uri link, IReadOnlyDictionary<string, string?> parameters);

/// <summary>
/// Takes every link that opens the game, also while it runs, and tells whom it concerns. Those who listen add themselves before
/// <see cref="RegisterDeeplinkHandler"/>, which follows the link that the program was started with.
/// </summary>
public sealed class OrvaneDeeplinkReceiver : Component
{
    private const string LogTag = "[OrvaneDeeplinkReceiver]";

    private static OrvaneDeeplinkReceiver? inst;

    static OrvaneDeeplinkReceiver() => SimpleSingletons.Add(static () =>
        (inst, InvitationDeeplinkActivatedEvent, StoryMarketingDeeplinkActivatedEvent) = (null, null, null));

    public static event DeeplinkActivatedHandler? InvitationDeeplinkActivatedEvent;

    public static event DeeplinkActivatedHandler? StoryMarketingDeeplinkActivatedEvent;

    /// <summary>The address that invitations and stories are shared under; by default this game's own.</summary>
    public static string InvitationHost { get; set; } = "invite.fablet.example";

    public static string StoryHost { get; set; } = "go.fablet.example";

    /// <summary>Once, before the first scene.</summary>
    public static void RegisterDeeplinkHandler()
    {
        AppLink.Opened += OnDeeplinkActivated;
        if (AppLink.Current.Length > 0)
            OnDeeplinkActivated(AppLink.Current);
    }

    /// <summary>Main thread.</summary>
    public static void OnDeeplinkActivated(string link)
    {
        LogUtil.Information($"{LogTag} OnDeeplinkActivated: {WithoutQuery(link)}");
        try
        {
            var uri = new Uri(link, UriKind.Absolute);
            var parameters = SplitQueries(uri.Query);
            // What players send each other.
            var isShared = UriMatch(uri, "https", InvitationHost, "/");
            if (isShared)
                parameters["code"] = parameters.GetValueOrDefault("c");
            if (isShared || UriMatch(uri, "vnd.halcyra", InvitationHost, "/invitation"))
                InvitationDeeplinkActivatedEvent?.Invoke(uri, parameters);
            else if (UriMatch(uri, "https", StoryHost, "/book") || UriMatch(uri, "mkt.halcyra", "book", "/"))
                StoryMarketingDeeplinkActivatedEvent?.Invoke(uri, parameters);
            else
                LogUtil.Error($"{LogTag} Not Matched Deeplink Handler - UriString: {WithoutQuery(link)}");
        }
        catch (Exception fault)
        {
            LogUtil.Error($"{LogTag} Not a valid UriString: {WithoutQuery(link)} ({fault.Message})");
        }
    }

    public static Dictionary<string, string?> SplitQueries(string query)
    {
        Dictionary<string, string?> queries = [];
        if (query.Length > 0)
            foreach (var pair in query.TrimStart('?').Split('#')[0].Split('&'))
                queries[pair.Split('=')[0]] = pair.Split('=') is [_, var value, ..] ? value : null;
        return queries;
    }

    /// <summary>Letter for letter.</summary>
    public static bool UriMatch(Uri uri, string scheme, string host, string absolutePath) =>
        uri.Scheme == scheme && uri.Host == host && uri.AbsolutePath == absolutePath;

    /// <summary>For the log: what follows the question mark may be a player's own code.</summary>
    internal static string WithoutQuery(string link) => link.Split('?', '#')[0];

    protected override void OnCreate()
    {
        if (inst.Alive())
        {
            this.Destroy();
            return;
        }
        inst = this;
        Object.KeepAcrossScenes();
    }
}
