namespace Tamberly.Beaconry.Core;

public sealed partial class PushClient
{
    public Task InitializeAsync(PushInitOptions options, CancellationToken cancellationToken = default)
    {
        ArgumentNullException.ThrowIfNull(options);
        var completion = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (gate)
        {
            if (initializeTask is not null)
                return initializeTask;
            initializeTask = completion.Task;
        }
        _ = CompleteInitializationAsync(options, completion, cancellationToken);
        return completion.Task;
    }

    private async Task CompleteInitializationAsync(PushInitOptions options, TaskCompletionSource completion, CancellationToken cancellationToken)
    {
        try
        {
            await InitializeCoreAsync(options, cancellationToken).ConfigureAwait(false);
            completion.TrySetResult();
        }
        catch (OperationCanceledException)
        {
            await CleanupFailedTransportAsync().ConfigureAwait(false);
            Fail("Initialization was canceled.");
            completion.TrySetCanceled(CancellationToken.None);
        }
        catch (Exception exception)
        {
            await CleanupFailedTransportAsync().ConfigureAwait(false);
            Fail(exception.Message);
            completion.TrySetException(exception);
        }

        void Fail(string error) => Change(() => (initialization, lastError, pendingSync) = (PushInitializationState.Failed, error, null));
    }

    private async Task InitializeCoreAsync(PushInitOptions options, CancellationToken cancellationToken)
    {
        Change(() => (initialization, lastError) = (PushInitializationState.Initializing, null));
        var ownProfile = profile = options.BuildProfile;
        installationId = await installationStore.GetOrCreateInstallationIdAsync(cancellationToken).ConfigureAwait(false);
        var stored = await desiredStateStore.LoadAsync(installationId, cancellationToken).ConfigureAwait(false)
            ?? PushClientDesiredState.Unspecified;
        Change(() => (desiredState, backendSync) = (stored, stored.IsAnythingSpecified ? PushBackendSyncState.Dirty : PushBackendSyncState.Clean));

        if (string.IsNullOrWhiteSpace(ownProfile.ActiveProviderId))
        {
            if (ownProfile.PushRequired)
                throw new InvalidOperationException("Build profile requires push but does not select an active provider.");
            Change(() => (initialization, presentationAuthorization, lastError) =
                (PushInitializationState.Ready, PushPresentationAuthorizationState.Unavailable, null));
            return;
        }
        var provider = providerId = new PushProviderId(ownProfile.ActiveProviderId);
        var factory = (registry ?? catalog!.CreateRegistry(provider)).Resolve(provider);
        try
        {
            await StartTransportAsync(factory, options, cancellationToken).ConfigureAwait(false);
        }
        catch (Exception exception) when (exception is PushTransportUnavailableException or PlatformNotSupportedException)
        {
            await CleanupFailedTransportAsync().ConfigureAwait(false);
            var reason = exception is PushTransportUnavailableException unavailable ? unavailable.Reason : exception.Message;
            Change(() =>
            {
                initialization = PushInitializationState.Unsupported;
                transportRegistration = PushTransportRegistrationState.Missing;
                presentationAuthorization = PushPresentationAuthorizationState.Unavailable;
                lastError = reason;
                pendingSync = null;
            });
        }
    }

    private async Task StartTransportAsync(IPushTransportFactory factory, PushInitOptions options, CancellationToken cancellationToken)
    {
        var made = factory.Create() ?? throw new InvalidOperationException($"Push factory '{factory.GetType().Name}' returned null.");
        // The client knows the transport from here on, so that a failure stops and disposes it.
        transport = made;
        if (made.Id != providerId)
            throw new InvalidOperationException($"Push factory ID '{factory.Id}' created transport ID '{made.Id}'.");
        SubscribeTransport(made);
        await made.InitializeAsync(new PushTransportContext(installationId!, profile!), cancellationToken).ConfigureAwait(false);

        var authorization = PushAuthorizationSnapshot.Unavailable;
        if (made.Capabilities.HasFlag(PushTransportCapabilities.PresentationAuthorization))
            authorization = await made.GetPresentationAuthorizationAsync(cancellationToken).ConfigureAwait(false) ?? authorization;
        await MergeObservedAuthorizationAsync(authorization, cancellationToken).ConfigureAwait(false);

        if (ShouldStartRegistration(profile!, options) && made.Capabilities.HasFlag(PushTransportCapabilities.Registration))
        {
            Change(() => transportRegistration = PushTransportRegistrationState.Registering);
            await made.StartRegistrationAsync(cancellationToken).ConfigureAwait(false);
        }
        var state = made.Snapshot ?? PushTransportSnapshot.Initial;
        Change(() =>
        {
            initialization = PushInitializationState.Ready;
            transportRegistration = state.RegistrationState;
            presentationAuthorization = authorization.State;
            registration = state.Registration ?? registration;
            lastError = state.LastError;
        });
    }

    private static bool ShouldStartRegistration(PushBuildProfile profile, PushInitOptions options) => profile.RegistrationConsentPolicy switch
    {
        PushRegistrationConsentPolicy.Automatic => true,
        PushRegistrationConsentPolicy.RequireExplicitConsent => options.RegistrationConsentGranted,
        _ => false,
    };

    private void SubscribeTransport(IPushTransport source)
    {
        BoundNotificationEventSink sink;
        lock (gate)
        {
            transportEventLifecycleRetired = false;
            acceptTransportEvents = true;
            sink = new BoundNotificationEventSink(this, source, installationId!);
        }
        source.RegistrationChanged += OnRegistrationChanged;
        source.SetNotificationEventSink(sink);
    }

    private void OnRegistrationChanged(PushRegistrationChanged? change)
    {
        if (change is null)
            return;
        WorkVersion? toSync = null;
        var isTaken = ChangeIf(
            () => acceptTransportEvents && !deleteInProgress,
            () =>
            {
                if (change.Reason == "native_event_journal_failure")
                {
                    lastError = string.IsNullOrWhiteSpace(change.Error)
                        ? "The native notification event journal reported a failure."
                        : change.Error;
                    return;
                }
                var isFault = !string.IsNullOrWhiteSpace(change.Error);
                var version = BeginSyncIntentLocked();
                registration = change.Registration;
                transportRegistration = isFault ? PushTransportRegistrationState.Invalid
                    : registration is null ? PushTransportRegistrationState.Missing
                    : PushTransportRegistrationState.Available;
                var isUsable = !isFault && registration is not null;
                backendSync = isUsable || desiredState.IsAnythingSpecified ? PushBackendSyncState.Dirty : PushBackendSyncState.Clean;
                lastError = isFault ? change.Error : null;
                if (isUsable)
                    toSync = version;
            });
        // The run records its own outcome in the state.
        if (isTaken && toSync is { } current)
            SyncCurrentEndpointAsync(current, default).Observe();
    }

    private IPushTransport? DetachTransport()
    {
        IPushTransport? detached;
        lock (gate)
        {
            detached = transport;
            acceptTransportEvents = false;
            transport = null;
        }
        if (detached is null)
            return null;
        detached.RegistrationChanged -= OnRegistrationChanged;
        try
        {
            detached.SetNotificationEventSink(null);
        }
        catch (Exception)
        {
            // The transport goes anyway.
        }
        return detached;
    }

    private async Task CleanupFailedTransportAsync()
    {
        var failed = DetachTransport();
        await StopTransportSafelyAsync(failed).ConfigureAwait(false);
        DisposeTransportSafely(failed);
    }

    private static async Task StopTransportSafelyAsync(IPushTransport? stopped)
    {
        try
        {
            if (stopped is not null)
                await stopped.StopAsync(default).ConfigureAwait(false);
        }
        catch (Exception)
        {
            // Nobody uses it any more.
        }
    }

    private static void DisposeTransportSafely(IPushTransport? disposed)
    {
        try
        {
            (disposed as IDisposable)?.Dispose();
        }
        catch (Exception)
        {
            // Nobody uses it any more.
        }
    }
}
