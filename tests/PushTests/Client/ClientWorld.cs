/*
 * Sets up a real PushClient whose surroundings are scripted, for the client tests to share.
 * ClientWorld joins the client to a transport, a server and stores, and collects in Heard what the
 * client's listeners are told. A test sets the scripts, calls Start, feeds in tokens through the
 * transport and events through Receive, and then reads the recorded calls. The client's main
 * thread runs by hand through Main, so a test decides when waiting work goes on. Scripts are read
 * at the moment of each call, so they can be changed between operations.
 */
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Client;

/// <summary>A push client whose provider, server and stores do what the test says.</summary>
internal sealed class ClientWorld : IDisposable
{
    /// <summary>
    /// The factory, the transport and the profile's ActiveProviderId have to agree on this ID, or
    /// the start fails.
    /// </summary>
    public static readonly PushProviderId Provider = new("fcm");

    /// <summary>
    /// The property initializers have run by now, so the parts exist when the client is built. One
    /// Sync object serves as the server and, if reports are wanted, as their outbox too.
    /// </summary>
    public ClientWorld(bool isDurable = true, bool reports = false)
    {
        Inbox = isDurable ? new DurableInbox() : new InMemoryPushEventInbox();
        Client = new PushClient(
            new PushTransportRegistry([Transport]), Inbox, Installations, Sync, new SynchronizationContextPushMainThreadDispatcher(Main),
            States, reports ? Sync : null);
        Client.MessageReceived += message => Heard.Add("received " + message.Message.Title);
        Client.NotificationOpened += opened => Heard.Add("opened " + opened.Message.Title);
    }

    public HandMainThread Main { get; } = new();

    /// <summary>
    /// The registry gets this object as the factory, and the client gets it back as the transport.
    /// </summary>
    public ScriptedTransport Transport { get; } = new();

    public ScriptedSync Sync { get; } = new();

    public InMemoryPushInstallationStore Installations { get; } = new();

    public ScriptedStates States { get; } = new();

    public IPushEventInbox Inbox { get; }

    public PushClient Client { get; }

    public List<string> Heard { get; } = [];

    /// <summary>
    /// A test that needs other settings has to change them before the client is initialized with
    /// this profile.
    /// </summary>
    public PushBuildProfile Profile { get; } = new()
    {
        ProfileId = "test", AppId = "fablet", AppVariantId = "v", ActiveProviderId = "fcm", BackendBaseUrl = "https://push.example",
    };

    /// <summary>
    /// Brings the client to the state most tests begin with: ready, registered and with one upsert
    /// committed. The script has to lead to Clean, as it does by default; with a closed gate the
    /// wait for it could not succeed.
    /// </summary>
    public ClientWorld Start(bool hasToken = true)
    {
        Main.Await(Client.InitializeAsync(new PushInitOptions(Profile)));
        if (hasToken)
        {
            Transport.Register("token");
            Main.Until(() => Client.Snapshot.BackendSync == PushBackendSyncState.Clean);
        }
        return this;
    }

    /// <summary>
    /// Takes the provider's place and hands the event to the client's sink, which exists only once
    /// the client has started. Calls that leave out the ID all send the event "e1".
    /// </summary>
    public Task<PushTransportEventDisposition> Receive(string title, string id = "e1", string? deliveryId = null) =>
        Transport.Sink!.AcceptReceivedAsync(new PushNotificationReceived(Provider, Message(title, deliveryId), true, DateTimeOffset.UtcNow, id), default);

    public static PushMessage Message(string title, string? deliveryId = null) => new(deliveryId, null, title, null, null, null);

    public void Dispose() => Main.Dispose();

    /// <summary>
    /// Stores nothing on disk. It implements the interface by which the client tells a durable
    /// inbox and passes each call to the one in memory.
    /// </summary>
    private sealed class DurableInbox : IDurablePushEventInbox
    {
        private readonly InMemoryPushEventInbox inner = new();

        public Task<bool> EnqueueAsync(PushPendingEvent pendingEvent, CancellationToken cancellationToken) =>
            inner.EnqueueAsync(pendingEvent, cancellationToken);

        public IReadOnlyList<PushPendingEvent> GetPendingEvents() => inner.GetPendingEvents();

        public Task AcknowledgeAsync(string eventId, CancellationToken cancellationToken) => inner.AcknowledgeAsync(eventId, cancellationToken);

        public Task ClearAsync(CancellationToken cancellationToken) => inner.ClearAsync(cancellationToken);
    }
}

/// <summary>
/// Plays the provider's factory and its transport in one object. Create returns the object itself,
/// so a client started again after a deletion gets the same one, with its settings and recorded
/// calls.
/// </summary>
internal sealed class ScriptedTransport : IPushTransport, IPushTransportFactory, IDisposable
{
    public event Action<PushRegistrationChanged>? RegistrationChanged;

    public PushProviderId Id { get; set; } = ClientWorld.Provider;

    /// <summary>
    /// This stays fixed while the transport's own Id can be set, which lets a test make the two
    /// disagree.
    /// </summary>
    PushProviderId IPushTransportFactory.Id => ClientWorld.Provider;

    public PushTransportCapabilities Capabilities { get; set; } = (PushTransportCapabilities)31;

    public PushTransportSnapshot? Snapshot { get; set; }

    public IPushNotificationEventSink? Sink { get; private set; }

    public PushAuthorizationSnapshot Permission { get; set; } = PushAuthorizationSnapshot.Unavailable;

    public Exception? InitializeFault { get; set; }

    /// <summary>
    /// A function and not a task, so that each deletion gets a fresh answer, which may even be
    /// null.
    /// </summary>
    public Func<Task?> Deletion { get; set; } = static () => Task.CompletedTask;

    /// <summary>
    /// Holds the calls in their order. Initialization, permission requests and provider deletions
    /// are not noted.
    /// </summary>
    public List<string> Calls { get; } = [];

    public IPushTransport Create() => this;

    /// <summary>
    /// Reports as a provider would: a token comes as a new registration, and null as a change
    /// without one, with the error as its reason.
    /// </summary>
    public void Register(string? token, string? error = null)
    {
        var made = token is null
            ? null
            : new PushRegistration { ProviderId = Id, RegistrationId = token, RegistrationIdKind = "k", ObservedAt = DateTimeOffset.UtcNow };
        RegistrationChanged?.Invoke(new PushRegistrationChanged(null, made, "registered", DateTimeOffset.UtcNow, error));
    }

    public Task InitializeAsync(PushTransportContext context, CancellationToken cancellationToken) =>
        InitializeFault is null ? Task.CompletedTask : Task.FromException(InitializeFault);

    public Task StartRegistrationAsync(CancellationToken cancellationToken) => Note("register");

    public Task StopAsync(CancellationToken cancellationToken) => Note("stop");

    /// <summary>
    /// The mark only quiets the compiler; a null from the script goes through to the client, which
    /// has to cope with it.
    /// </summary>
    public Task DeleteProviderRegistrationAsync(CancellationToken cancellationToken) => Deletion()!;

    public Task<PushAuthorizationSnapshot?> GetPresentationAuthorizationAsync(CancellationToken cancellationToken) =>
        Task.FromResult<PushAuthorizationSnapshot?>(Permission);

    public Task<PushAuthorizationSnapshot?> RequestPresentationAuthorizationAsync(
        PushAuthorizationOptions options, CancellationToken cancellationToken) => GetPresentationAuthorizationAsync(cancellationToken);

    /// <summary>
    /// A null doesn't clear the sink, so tests can still send events after the client has let go of
    /// the transport.
    /// </summary>
    public void SetNotificationEventSink(IPushNotificationEventSink? sink) => Sink = sink ?? Sink;

    public Task RetireInstallationEventsAsync(string installationId, CancellationToken cancellationToken) => Note("retire");

    /// <summary>
    /// Disposal is only noted, so the object can be used again by a second start.
    /// </summary>
    public void Dispose() => Calls.Add("dispose");

    private Task Note(string call)
    {
        Calls.Add(call);
        return Task.CompletedTask;
    }
}

/// <summary>Answers each operation with what stands next in the script, the last for ever.</summary>
internal sealed class ScriptedSync : IPushEndpointSync, IPushEndpointSyncCompletionSource, IPushEventOutbox
{
    /// <summary>
    /// Called for upserts and installation deletions once the gate is open. It gets the result that
    /// fits the request, so the default simply commits it.
    /// </summary>
    public Func<PushSyncOperationResult, PushSyncSubmission> Answer { get; set; } = PushSyncSubmission.Committed;

    /// <summary>Answers come only when it ends.</summary>
    public Task Gate { get; set; } = Task.CompletedTask;

    /// <summary>
    /// Operations that begin to wait while this is in place share it. Put in a new one before the
    /// next operation to end them separately.
    /// </summary>
    public TaskCompletionSource<PushSyncOperationResult> Completion { get; set; } = new();

    public Exception? ReportFault { get; set; }

    /// <summary>
    /// A request is listed before it waits at the gate, so this also shows those without an answer
    /// yet.
    /// </summary>
    public List<PushEndpointSyncRequest> Upserts { get; } = [];

    public List<PushEventReportRequest> Reports { get; } = [];

    public async Task<PushSyncSubmission> UpsertAsync(PushEndpointSyncRequest request, CancellationToken cancellationToken)
    {
        // Requests can come from several threads at once, and List can't take that without a lock.
        lock (Upserts)
            Upserts.Add(request);
        // Waiting with the token lets a cancelled request leave even if the gate never opens.
        await Gate.WaitAsync(cancellationToken).ConfigureAwait(false);
        return Answer(Result(PushSyncOperationKind.UpsertEndpoint, request.InstallationId, request.ClientSequence));
    }

    /// <summary>
    /// Neither the gate nor the script applies here; a deactivation is committed at once.
    /// </summary>
    public Task<PushSyncSubmission> DeactivateAsync(PushEndpointDeactivationRequest request, CancellationToken cancellationToken) =>
        Task.FromResult(PushSyncSubmission.Committed(
            Result(PushSyncOperationKind.DeactivateEndpoint, request.InstallationId, request.ClientSequence)));

    public async Task<PushSyncSubmission> DeleteInstallationAsync(PushInstallationDeletionRequest request, CancellationToken cancellationToken)
    {
        await Gate.WaitAsync(cancellationToken).ConfigureAwait(false);
        return Answer(Result(PushSyncOperationKind.DeleteInstallation, request.InstallationId, 0));
    }

    /// <summary>
    /// Hands out the completion that is in place at the time of the call, whatever the operation
    /// ID.
    /// </summary>
    public Task<PushSyncOperationResult> WaitForCompletionAsync(string operationId, CancellationToken cancellationToken) => Completion.Task;

    public Task EnqueueAsync(PushEventReportRequest value, CancellationToken cancellationToken)
    {
        // The report is noted even if it is then refused.
        Reports.Add(value);
        return ReportFault is null ? Task.CompletedTask : Task.FromException(ReportFault);
    }

    /// <summary>
    /// The operation ID is always "op", so results differ by kind, installation and sequence, and a
    /// test can write a matching one by hand.
    /// </summary>
    private static PushSyncOperationResult Result(PushSyncOperationKind kind, string installationId, long sequence) =>
        new("op", kind, installationId, sequence);
}

/// <summary>
/// Passes the wanted state on to a store in memory, notes what was saved and can be made to refuse.
/// </summary>
internal sealed class ScriptedStates : IPushDesiredStateStore
{
    private readonly InMemoryPushDesiredStateStore inner = new();

    public Exception? SaveFault { get; set; }

    public List<PushClientDesiredState> Saved { get; } = [];

    public Task<PushClientDesiredState?> LoadAsync(string installationId, CancellationToken cancellationToken) =>
        inner.LoadAsync(installationId, cancellationToken);

    public Task SaveAsync(string installationId, PushClientDesiredState desiredState, CancellationToken cancellationToken)
    {
        // The fault comes first, so a refused save reaches neither the list nor the store, and the
        // last good state stays.
        if (SaveFault is not null)
            return Task.FromException(SaveFault);
        Saved.Add(desiredState);
        return inner.SaveAsync(installationId, desiredState, cancellationToken);
    }

    public Task ClearAsync(string installationId, CancellationToken cancellationToken) => inner.ClearAsync(installationId, cancellationToken);
}
