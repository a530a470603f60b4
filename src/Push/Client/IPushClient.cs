namespace Tamberly.Beaconry.Core;

/// <summary>Push messages for one installation. Any thread; events come on the main thread.</summary>
public interface IPushClient
{
    PushClientSnapshot Snapshot { get; }

    /// <summary>Starts once: later calls get the same task. It also ends well when push can't work on this device.</summary>
    Task InitializeAsync(PushInitOptions options, CancellationToken cancellationToken = default);

    /// <summary>Asks the user.</summary>
    Task<PushAuthorizationSnapshot> RequestPresentationPermissionAsync(CancellationToken cancellationToken = default);

    /// <summary>Tells the push server of this device as it is now.</summary>
    Task SyncAsync(CancellationToken cancellationToken = default);

    /// <summary>Adds tags or changes them; others stay.</summary>
    Task SetTagsAsync(IReadOnlyDictionary<string, string> tags, CancellationToken cancellationToken = default);

    Task DeleteTagsAsync(IReadOnlyCollection<string> keys, CancellationToken cancellationToken = default);

    Task SetSubscriptionAsync(string subscriptionId, bool optIn, CancellationToken cancellationToken = default);

    /// <summary>Events that nobody has acknowledged yet, oldest first.</summary>
    IReadOnlyList<PushPendingEvent> GetPendingEvents();

    Task AcknowledgePendingEventAsync(string eventId, CancellationToken cancellationToken = default);

    /// <summary>No more pushes to this device. The installation stays.</summary>
    Task DeactivateCurrentEndpointAsync(string reason, CancellationToken cancellationToken = default);

    /// <summary>The server forgets this installation, and then so does the device. The client can be initialised anew afterwards.</summary>
    Task DeleteInstallationAsync(PushDeleteOptions options, CancellationToken cancellationToken = default);

    event Action<PushClientSnapshot>? StateChanged;

    event Action<PushMessageEvent>? MessageReceived;

    event Action<PushOpenedEvent>? NotificationOpened;
}
