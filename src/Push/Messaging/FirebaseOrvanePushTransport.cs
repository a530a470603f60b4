using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>
/// Registers this device with the messaging service and turns what comes from there into events. All that changes it runs on the main thread;
/// a stop, a start or a deletion makes whatever began before give up at its next step.
/// </summary>
public sealed partial class FirebaseOrvanePushTransport : IPushTransport
{
    private const PushTransportCapabilities All = (PushTransportCapabilities)31;

    private readonly IFirebaseMessagingBridge bridge;
    private readonly IFirebaseOrvaneDispatcher dispatcher;
    private readonly FirebaseOrvanePushOptions options;
    private PushTransportContext? context;

    /// <summary>The lifecycle operation that runs, until it has ended or a stop has given it up.</summary>
    private CancellationTokenSource? operation;
    private bool busy;
    private bool initialized;

    /// <summary>The service's events come here.</summary>
    private bool active;
    private int generation;

    /// <summary>A token that was asked for long ago must not replace a newer one.</summary>
    private int tokenRevision;
    private Action<string>? tokenHandler;
    private Action<FirebaseOrvaneMessage>? messageHandler;
    private volatile PushTransportSnapshot snapshot = PushTransportSnapshot.Initial;

    public FirebaseOrvanePushTransport(
        IFirebaseMessagingBridge bridge, IFirebaseOrvaneDispatcher dispatcher, FirebaseOrvanePushOptions options)
    {
        this.bridge = bridge ?? throw new ArgumentNullException(nameof(bridge));
        this.dispatcher = dispatcher ?? throw new ArgumentNullException(nameof(dispatcher));
        this.options = options?.Copy() ?? throw new ArgumentNullException(nameof(options));
    }

    public event Action<PushRegistrationChanged>? RegistrationChanged;

    public PushProviderId Id => FirebaseOrvanePushProviderDescriptor.Id;

    public PushTransportCapabilities Capabilities => !bridge.IsAvailable ? PushTransportCapabilities.None
        : options.GetPresentationAuthorizationAsync is not null && options.RequestPresentationAuthorizationAsync is not null ? All
        : All & ~PushTransportCapabilities.PresentationAuthorization;

    public PushTransportSnapshot Snapshot => snapshot;

    private void Begin(CancellationToken cancellationToken)
    {
        if (busy)
            throw new InvalidOperationException("A Firebase transport lifecycle operation is already running.");
        busy = true;
        operation = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
    }

    private void Check(int expectedGeneration, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        if (generation != expectedGeneration)
            throw new OperationCanceledException("Firebase lifecycle was stopped.");
    }

    private void End(CancellationTokenSource ended)
    {
        if (operation == ended)
            (operation, busy) = (null, false);
        ended.Dispose();
    }

    /// <summary>One lifecycle operation. A failure shows in the state, unless something newer has begun.</summary>
    private async Task OperateAsync(
        string failureReason, Func<int, CancellationToken, Task> work, CancellationToken cancellationToken, Action<Exception>? onFailure = null)
    {
        Begin(cancellationToken);
        var own = operation!;
        var current = generation;
        try
        {
            await work(current, own.Token);
        }
        catch (Exception exception)
        {
            if (generation == current)
            {
                onFailure?.Invoke(exception);
                if (exception is not OperationCanceledException)
                    Error(failureReason, exception);
            }
            throw;
        }
        finally
        {
            End(own);
        }
    }

    private void Set(PushTransportRegistrationState state, PushRegistration? registration, string? error = null) =>
        snapshot = new PushTransportSnapshot(state, snapshot.Authorization, registration, error);

    private void SetIdle() => Set(
        snapshot.Registration is null ? PushTransportRegistrationState.Missing : PushTransportRegistrationState.Available, snapshot.Registration);

    private void SetError(string error) => Set(snapshot.RegistrationState, snapshot.Registration, error);

    private void Error(string reason, Exception exception)
    {
        var error = $"{reason}:{exception.GetType().Name}";
        var current = snapshot.Registration;
        Set(PushTransportRegistrationState.Invalid, current, error);
        PushListeners.InvokeSafely(RegistrationChanged, new PushRegistrationChanged(current, current, reason, DateTimeOffset.UtcNow, error));
    }

    private PushTransportUnavailableException Unavailable(string reason)
    {
        snapshot = PushTransportSnapshot.Unsupported(reason);
        return new PushTransportUnavailableException(reason);
    }

    public Task InitializeAsync(PushTransportContext context, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(context);
        return dispatcher.RunAsync(() => InitializeOnMainThreadAsync(context, cancellationToken), cancellationToken);
    }

    private async Task InitializeOnMainThreadAsync(PushTransportContext wanted, CancellationToken cancellationToken)
    {
        if (initialized)
        {
            if (wanted.InstallationId != context!.InstallationId || wanted.BuildProfile != context.BuildProfile)
                throw new InvalidOperationException("Create a new transport for a different installation or profile.");
            return;
        }
        if (!FirebaseOrvanePushProviderDescriptor.Supports(wanted.BuildProfile))
            throw Unavailable("firebase_orvane_profile_unsupported");
        if (!bridge.IsAvailable)
            throw Unavailable(bridge.UnavailableReason);
        if (options.WaitForFirebaseReadyAsync is not { } waitForReady)
            throw Unavailable("firebase_shared_initialization_hook_required");
        await OperateAsync(
            "firebase_initialize_failed",
            async (current, token) =>
            {
                await FirebaseOrvaneTasks.WaitAsync(waitForReady(token), token);
                await FirebaseOrvaneTasks.WaitAsync(bridge.InitializeAsync(token), token);
                Check(current, token);
                (initialized, context) = (true, wanted);
                Set(PushTransportRegistrationState.Missing, null);
            },
            cancellationToken);
    }

    public Task StartRegistrationAsync(CancellationToken cancellationToken) => dispatcher.RunAsync(
        async () =>
        {
            RequireInitialized();
            if (busy)
                throw new InvalidOperationException("A Firebase lifecycle operation is already running.");
            if (active)
                return;
            generation++;
            await OperateAsync(
                "firebase_registration_failed", RegisterAsync, cancellationToken,
                exception =>
                {
                    Detach();
                    if (exception is OperationCanceledException)
                        SetIdle();
                });
        },
        cancellationToken);

    private void RequireInitialized()
    {
        if (!initialized)
            throw new InvalidOperationException("Initialize the Firebase transport first.");
    }

    private async Task RegisterAsync(int current, CancellationToken token)
    {
        var revision = tokenRevision;
        if (FirebaseOrvanePushProviderDescriptor.IsIos(context!.BuildProfile))
            await RequireDecidedPermissionAsync(current, token);
        active = true;
        tokenHandler = received => dispatcher.Post(() => OnTokenReceived(received, current));
        messageHandler = message => dispatcher.Post(() => OnMessageReceived(message, current));
        bridge.TokenReceived += tokenHandler;
        bridge.MessageReceived += messageHandler;
        Set(PushTransportRegistrationState.Registering, snapshot.Registration);
        bridge.Subscribe();
        var fetched = await FirebaseOrvaneTasks.WaitAsync(bridge.GetTokenAsync(token), token);
        Check(current, token);
        if (tokenRevision == revision)
            ApplyToken(fetched, "registered");
        FlushInBackground();
    }

    private async Task RequireDecidedPermissionAsync(int current, CancellationToken token)
    {
        if (options.GetPresentationAuthorizationAsync is not { } get)
            throw new PushTransportUnavailableException("firebase_ios_host_permission_hook_required");
        var authorization = await FirebaseOrvaneTasks.WaitAsync(get(token), token);
        Check(current, token);
        if (authorization?.State is null or PushPresentationAuthorizationState.NotDetermined or PushPresentationAuthorizationState.Unavailable
            or PushPresentationAuthorizationState.Other)
            throw new PushTransportUnavailableException("firebase_ios_host_must_resolve_permission_before_registration");
    }

    private void OnTokenReceived(string received, int expectedGeneration)
    {
        if (!active || generation != expectedGeneration)
            return;
        try
        {
            ApplyToken(received, "token_refreshed");
            tokenRevision++;
        }
        catch (Exception exception)
        {
            Error("firebase_token_invalid", exception);
        }
    }

    private void ApplyToken(string? received, string reason)
    {
        if (string.IsNullOrWhiteSpace(received))
            throw new InvalidOperationException("Firebase returned an empty Messaging token.");
        var previous = snapshot.Registration;
        if (previous?.RegistrationId == received)
        {
            Set(PushTransportRegistrationState.Available, previous);
            return;
        }
        var made = new PushRegistration
        {
            ProviderId = Id, RegistrationId = received, RegistrationIdKind = FirebaseOrvanePushProviderDescriptor.RegistrationIdKind,
            ObservedAt = DateTimeOffset.UtcNow,
        };
        Set(PushTransportRegistrationState.Available, made);
        PushListeners.InvokeSafely(RegistrationChanged, new PushRegistrationChanged(previous, made, reason, made.ObservedAt));
    }

    public Task StopAsync(CancellationToken cancellationToken) => dispatcher.RunAsync(
        () =>
        {
            generation++;
            operation?.Cancel();
            Detach();
            // The operation that was given up ends by itself; a new one need not wait for it.
            busy = false;
            SetIdle();
            return Task.CompletedTask;
        },
        cancellationToken);

    private void Detach()
    {
        active = false;
        if (tokenHandler is not null)
            bridge.TokenReceived -= tokenHandler;
        if (messageHandler is not null)
            bridge.MessageReceived -= messageHandler;
        (tokenHandler, messageHandler) = (null, null);
        bridge.Unsubscribe();
    }

    public Task DeleteProviderRegistrationAsync(CancellationToken cancellationToken) => dispatcher.RunAsync(
        async () =>
        {
            RequireInitialized();
            if (busy)
                throw new InvalidOperationException("Stop the transport before deleting an in-flight registration.");
            generation++;
            Detach();
            await OperateAsync(
                "firebase_delete_failed",
                async (current, token) =>
                {
                    await FirebaseOrvaneTasks.WaitAsync(bridge.DeleteTokenAsync(token), token);
                    Check(current, token);
                    var previous = snapshot.Registration;
                    Set(PushTransportRegistrationState.Missing, null);
                    PushListeners.InvokeSafely(
                        RegistrationChanged, new PushRegistrationChanged(previous, null, "deleted", DateTimeOffset.UtcNow));
                },
                cancellationToken);
        },
        cancellationToken);

    public Task<PushAuthorizationSnapshot?> GetPresentationAuthorizationAsync(CancellationToken cancellationToken) =>
        AuthorizeAsync(() => options.GetPresentationAuthorizationAsync is { } get ? get(cancellationToken) : Unobserved(), cancellationToken);

    public Task<PushAuthorizationSnapshot?> RequestPresentationAuthorizationAsync(
        PushAuthorizationOptions options, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(options);
        return AuthorizeAsync(
            () => this.options.RequestPresentationAuthorizationAsync is { } request
                ? request(options, cancellationToken)
                : throw new PushTransportUnavailableException("firebase_host_permission_hook_required"),
            cancellationToken);
    }

    private static Task<PushAuthorizationSnapshot> Unobserved() => Task.FromResult(PushAuthorizationSnapshot.Unavailable);

    private async Task<PushAuthorizationSnapshot?> AuthorizeAsync(
        Func<Task<PushAuthorizationSnapshot>> ask, CancellationToken cancellationToken)
    {
        var result = PushAuthorizationSnapshot.Unavailable;
        await dispatcher.RunAsync(
            async () =>
            {
                var current = generation;
                var answer = await FirebaseOrvaneTasks.WaitAsync(ask(), cancellationToken) ?? PushAuthorizationSnapshot.Unavailable;
                Check(current, cancellationToken);
                snapshot = new PushTransportSnapshot(snapshot.RegistrationState, answer, snapshot.Registration, snapshot.LastError);
                result = answer;
            },
            cancellationToken).ConfigureAwait(false);
        return result;
    }
}
