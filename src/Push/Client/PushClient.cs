namespace Tamberly.Beaconry.Core;

/// <summary>
/// Keeps one installation known to its push provider and its push server, and hands the game what arrives.
/// <para>
/// The monitor guards the fields and is held for short reads and writes only. The semaphores are taken in the order desired state, sync,
/// events. Whatever takes time remembers for which version it began: a deletion, or a newer wish to synchronise, makes it stale, and what
/// it brings home then changes nothing.
/// </para>
/// </summary>
public sealed partial class PushClient : IPushClient
{
    private readonly Lock gate = new();
    private readonly IPushTransportRegistry? registry;
    private readonly PushProviderCatalog? catalog;
    private readonly IPushEventInbox inbox;
    private readonly IPushInstallationStore installationStore;
    private readonly IPushDesiredStateStore desiredStateStore;
    private readonly IPushEndpointSync endpointSync;
    private readonly IPushEndpointSyncCompletionSource? syncCompletionSource;
    private readonly IPushEventOutbox? eventOutbox;
    private readonly IPushMainThreadDispatcher dispatcher;

    private readonly SemaphoreSlim desiredStateGate = new(1, 1);
    private readonly SemaphoreSlim syncGate = new(1, 1);
    private readonly SemaphoreSlim eventGate = new(1, 1);

    private Task? initializeTask;
    private PushBuildProfile? profile;
    private IPushTransport? transport;
    private string? installationId;
    private PushClientDesiredState desiredState = PushClientDesiredState.Unspecified;
    private bool deleteInProgress;
    private long lifecycleVersion;
    private long syncIntentVersion;

    private PushInitializationState initialization;
    private PushTransportRegistrationState transportRegistration;
    private PushPresentationAuthorizationState presentationAuthorization;
    private PushEndpointActivationState endpointActivation;
    private PushBackendSyncState backendSync;
    private PushProviderId providerId;
    private PushRegistration? registration;
    private string? lastError;
    private PushClientSnapshot snapshot = PushClientSnapshot.Initial;

    public PushClient(
        IPushTransportRegistry registry, IPushEventInbox? inbox = null, IPushInstallationStore? installationStore = null,
        IPushEndpointSync? endpointSync = null, IPushMainThreadDispatcher? dispatcher = null, IPushDesiredStateStore? desiredStateStore = null,
        IPushEventOutbox? eventOutbox = null)
        : this(registry, null, inbox, installationStore, endpointSync, dispatcher, desiredStateStore, eventOutbox) { }

    public PushClient(
        PushProviderCatalog catalog, IPushEventInbox? inbox = null, IPushInstallationStore? installationStore = null,
        IPushEndpointSync? endpointSync = null, IPushMainThreadDispatcher? dispatcher = null, IPushDesiredStateStore? desiredStateStore = null,
        IPushEventOutbox? eventOutbox = null)
        : this(null, catalog, inbox, installationStore, endpointSync, dispatcher, desiredStateStore, eventOutbox) { }

    /// <summary>Either a registry or a catalog is needed. Without stores the preferences keep everything: then on the main thread only.</summary>
    /// <param name="eventOutbox">Without one nothing is reported.</param>
    public PushClient(
        IPushTransportRegistry? registry, PushProviderCatalog? catalog, IPushEventInbox? inbox, IPushInstallationStore? installationStore,
        IPushEndpointSync? endpointSync, IPushMainThreadDispatcher? dispatcher, IPushDesiredStateStore? desiredStateStore,
        IPushEventOutbox? eventOutbox)
    {
        if (registry is null && catalog is null)
            throw new ArgumentNullException(nameof(registry), "A registry or provider catalog is required.");
        this.registry = registry;
        this.catalog = catalog;
        this.inbox = inbox ?? new PlayerPrefsPushEventInbox();
        this.installationStore = installationStore ?? new PlayerPrefsPushInstallationStore();
        this.desiredStateStore = desiredStateStore ?? new PlayerPrefsPushDesiredStateStore();
        this.endpointSync = endpointSync ?? new NoOpPushEndpointSync();
        syncCompletionSource = this.endpointSync as IPushEndpointSyncCompletionSource;
        this.eventOutbox = eventOutbox;
        this.dispatcher = dispatcher ?? new SynchronizationContextPushMainThreadDispatcher(SynchronizationContext.Current);
    }

    /// <summary>When some work began.</summary>
    /// <param name="LifecycleVersion">One more with each deletion that begins.</param>
    /// <param name="SyncIntentVersion">One more with each wish to synchronise.</param>
    private readonly record struct WorkVersion(long LifecycleVersion, long SyncIntentVersion);

    public event Action<PushClientSnapshot>? StateChanged;

    public event Action<PushMessageEvent>? MessageReceived;

    public event Action<PushOpenedEvent>? NotificationOpened;

    public PushClientSnapshot Snapshot
    {
        get
        {
            lock (gate)
                return snapshot;
        }
    }

    private WorkVersion VersionLocked => new(lifecycleVersion, syncIntentVersion);

    private void RequireInitializedLocked()
    {
        if (initialization != PushInitializationState.Ready)
            throw new InvalidOperationException($"PushClient must be ready before this operation. Current state: {initialization}.");
    }

    private IPushTransport RequireReadyTransport()
    {
        lock (gate)
        {
            RequireInitializedLocked();
            return transport ?? throw new InvalidOperationException("The build profile does not have an active push transport.");
        }
    }

    private void RefreshSnapshotLocked() => snapshot = new PushClientSnapshot(
        initialization, transportRegistration, presentationAuthorization, endpointActivation, backendSync, desiredState.Subscriptions, providerId,
        registration, lastError);

    /// <summary>Never inside the monitor.</summary>
    private void PublishState()
    {
        var published = Snapshot;
        dispatcher.Post(() => PushListeners.InvokeSafely(StateChanged, published));
    }

    /// <summary>Changes the state and tells everybody.</summary>
    private void Change(Action change)
    {
        lock (gate)
        {
            change();
            RefreshSnapshotLocked();
        }
        PublishState();
    }

    /// <summary>The same if the condition holds inside the monitor; else nothing happens.</summary>
    private bool ChangeIf(Func<bool> condition, Action change)
    {
        lock (gate)
        {
            if (!condition())
                return false;
            change();
            RefreshSnapshotLocked();
        }
        PublishState();
        return true;
    }
}
