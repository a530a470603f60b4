namespace Quorvel.Beaconry;

/// <summary>Keeps what the game tells the push library, which listens as soon as it runs.</summary>
public static class TalewispIntegration
{
    private const int LongestId = 256;

    public static bool NotificationsEnabled { get; private set; } = true;

    /// <summary>The game has said what the player wants.</summary>
    public static bool PreferencesLoaded { get; private set; }

    public static Action<bool>? NotificationsChanged { get; set; }

    /// <summary>Asks the device; set while the library runs.</summary>
    public static Func<Task>? RequestPermission { get; set; }

    /// <summary>Whom the server's messages are for; empty when nobody is logged in.</summary>
    public static string? DesiredLoginId { get; private set; } = "";

    public static string? DesiredClientId { get; private set; }

    /// <summary>Grows with every change of the two ids.</summary>
    public static long MetadataRevision { get; private set; }

    public static event Action? MetadataChanged;

    /// <summary>A message was shown: its title, its text, and whether the player opened it.</summary>
    public static event Action<string?, string?, bool>? NotificationText;

    /// <summary>For diagnosis only.</summary>
    public static string? AppId { get; private set; }

    /// <summary>For diagnosis only.</summary>
    public static string? InstallationId { get; private set; }

    public static void SetNotificationsEnabled(bool enabled)
    {
        var isNew = !PreferencesLoaded || NotificationsEnabled != enabled;
        (NotificationsEnabled, PreferencesLoaded) = (enabled, true);
        if (isNew)
            NotificationsChanged?.Invoke(enabled);
    }

    public static void SetLoginId(string? loginId)
    {
        Check(loginId, nameof(loginId));
        if (loginId == DesiredLoginId)
            return;
        DesiredLoginId = loginId;
        TellMetadata();
    }

    public static void SetClientId(string? clientId)
    {
        Check(clientId, nameof(clientId));
        if (clientId == DesiredClientId)
            return;
        DesiredClientId = clientId;
        TellMetadata();
    }

    public static void ClearLoginId() => SetLoginId("");

    /// <summary>Ends when the player has answered, at once without the library.</summary>
    public static Task RequestPresentationPermissionAsync() => RequestPermission?.Invoke() ?? Task.CompletedTask;

    /// <summary>No message for this player comes here any more.</summary>
    public static Task PrepareForAccountDeletionAsync()
    {
        ClearLoginId();
        return Task.CompletedTask;
    }

    public static void PublishNotificationText(string? title, string? body, bool opened) => Tell(NotificationText, handler => handler(title, body, opened));

    public static void PublishDiagnosticIdentity(string? appId, string? installationId) => (AppId, InstallationId) = (appId, installationId);

    private static void TellMetadata()
    {
        MetadataRevision++;
        Tell(MetadataChanged, static handler => handler());
    }

    /// <summary>One listener's failure is no other's.</summary>
    private static void Tell<T>(T? listeners, Action<T> call) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                call(listener);
            }
            catch (Exception fault)
            {
                LogUtil.Warning("[Talewisp] A listener failed: " + fault.Message);
            }
    }

    private static void Check(string? id, string name)
    {
        if (id is { Length: > LongestId })
            throw new ArgumentException("Push metadata IDs must be at most 256 characters.", name);
        if (id?.Any(char.IsControl) == true)
            throw new ArgumentException("Push metadata IDs must not contain control characters.", name);
    }
}
