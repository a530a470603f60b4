/*
 * Builds the backend, the transport and the client for one provider, and takes them down again. A
 * start runs through gates in a fixed order: factory, readiness, permission, enrollment, backend,
 * metadata, then transport and client. A gate that isn't passed returns with client still null,
 * which StepAsync takes as a reason to end the round. StopProviderAsync raises generation, so the
 * views given to the earlier client lose their access. The backend outlives such restarts, and
 * LeaveRefusedInstallationAsync drops it when the installation id is no longer the one it was made
 * for.
 */
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>Starts and stops the provider. Whoever calls these holds the lifecycle semaphore.</summary>
public sealed partial class PushRuntimeCoordinator
{
    /// <summary>Cancels a start that runs.</summary>
    private CancellationTokenSource? registration;

    /// <summary>Made once, for the one installation that the runtime serves.</summary>
    private PushRuntimeBackend? backend;
    /// <summary>
    /// The installation id that the backend was made for, compared with the refreshed state in each
    /// round.
    /// </summary>
    private string? servedInstallation;
    private PushClient? client;
    private PushRuntimeTransport? transport;
    /// <summary>
    /// Cancelled by StopProviderAsync or with lifetime; its token ends the client's waits for
    /// completed operations.
    /// </summary>
    private CancellationTokenSource? providerLifetime;

    /// <summary>One more with each stop: what was made for an earlier provider writes nothing any more.</summary>
    private int generation;

    /// <summary>A new client has told the server nothing yet.</summary>
    private bool initialSyncPending;

    /// <summary>Hands a transport that is there already to the client.</summary>
    private sealed class CapturedFactory(PushProviderId id, IPushTransport transport) : IPushTransportFactory
    {
        public PushProviderId Id { get; } = id;

        public IPushTransport Create() => transport;
    }

    /// <summary>
    /// Makes the backend at the first call that finds an identity; with a backend present, or no
    /// identity yet, it returns at once.
    /// </summary>
    private async Task EnsureBackendAsync(CancellationToken token)
    {
        if (backend is not null || state?.Identity is not { } identity)
            return;
        SetPhase(RuntimePhase.BackendReadiness);
        var protector = await main.InvokeAsync(() => options.OutboxProtectorFactory(token), token).ConfigureAwait(false);
        PushRuntimeBackend? candidate = null;
        try
        {
            candidate = await main.InvokeAsync(() => options.BackendFactory(identity, protector), token).ConfigureAwait(false);
            // The backend has to hold the very protector it was given, for the cleanup below tells
            // from this reference who owns it.
            if (!ReferenceEquals(candidate?.Protector, protector))
                throw new InvalidOperationException("Backend factory must transfer the supplied protector.");
            (backend, servedInstallation) = (candidate, identity.InstallationId);
        }
        catch (Exception)
        {
            if (candidate is not null)
                await candidate.StopAsync().Ended().ConfigureAwait(false);
            // A candidate that holds the protector owns it. It is disposed here when nobody took
            // it over: the factory threw, or gave back a backend with another protector.
            if (!ReferenceEquals(candidate?.Protector, protector))
                (protector as IDisposable)?.Dispose();
            throw;
        }
    }

    /// <summary>The server has refused the installation that was served so far. From here on all is as at the first start.</summary>
    private async Task LeaveRefusedInstallationAsync(CancellationToken token)
    {
        // A missing identity counts as a change too, since null doesn't equal the served id.
        if (backend is null || state?.Identity?.InstallationId == servedInstallation)
            return;
        // The provider goes first, because its client writes into this backend. The semaphore then
        // waits for a write that is still under way.
        await StopProviderAsync().ConfigureAwait(false);
        await producers.WaitAsync(token).ConfigureAwait(false);
        try
        {
            // The fields are reset after the stop has succeeded; if it throws, the backend stays
            // and the next round stops it again. Revision -1 makes the same metadata go out once
            // more for the next installation.
            await backend.StopAsync().ConfigureAwait(false);
            (backend, appliedMetadataRevision, disabledSubmitted) = (null, -1, false);
        }
        finally
        {
            producers.Release();
        }
    }

    /// <summary>Leaves no client behind when it ends early; the next round tries again.</summary>
    private async Task InitializeProviderAsync(CancellationToken token)
    {
        using var source = CancellationTokenSource.CreateLinkedTokenSource(token);
        // SetDesired and StopAsync cancel the start through this field under the same monitor.
        lock (gate)
            registration = source;
        // The limit covers the whole start, with readiness and enrollment. When it runs out, the
        // pump's own token isn't cancelled, and so TickAsync plans a retry instead of ending.
        source.CancelAfter(options.RegistrationTimeout);
        try
        {
            await StartProviderAsync(source.Token).ConfigureAwait(false);
        }
        catch (Exception)
        {
            // What has failed first is what counts.
            await StopProviderAsync().Ended().ConfigureAwait(false);
            throw;
        }
        finally
        {
            // Cleared before the source is disposed at the end of the method, so nobody cancels a
            // disposed one.
            lock (gate)
                registration = null;
        }
    }

    private async Task StartProviderAsync(CancellationToken token)
    {
        SetPhase(RuntimePhase.ProviderReadiness);
        var factory = await main.InvokeAsync(() => options.ResolveFactory(provider), token).ConfigureAwait(false);
        if (factory is null || factory.Id != provider)
            throw new InvalidOperationException("Selected provider unavailable.");
        if (options.WaitForProviderReadyAsync is { } isReady
            && !await main.InvokeAsync(() => isReady(provider, token), token).ConfigureAwait(false))
        {
            // This isn't a settled status, so the pump looks again after PollInterval and not
            // after SettledWait.
            SetStatus("WaitingForProviderReadiness");
            return;
        }
        if (options.RequireDeterminedPresentationAuthorizationBeforeEnrollment)
        {
            SetPhase(RuntimePhase.PermissionObservation);
            var permission = options.Permissions is { } service
                ? await main.InvokeAsync(() => service.GetAsync(token), token).ConfigureAwait(false)
                : null;
            // Without a permission service the state is null and the start waits as well. A state
            // that is determined passes, whatever the user decided.
            if (permission?.State is null or PushPresentationAuthorizationState.NotDetermined or PushPresentationAuthorizationState.Unavailable)
            {
                SetStatus("WaitingForUserPermission");
                return;
            }
        }
        // The calls above may have taken long, and SetDesired can have changed the wish meanwhile.
        if (!IsWanted)
            return;
        SetPhase(RuntimePhase.Enrollment);
        await options.Enrollment.EnsureEnrolledAsync(token).ConfigureAwait(false);
        // Enrollment may just have made the identity; the refresh brings it into state, where the
        // backend and the client take it from.
        await RefreshEnrollmentAsync(token).ConfigureAwait(false);
        if (state!.IsDeleted || !IsWanted)
            return;
        await EnsureBackendAsync(token).ConfigureAwait(false);
        if (!await PublishMetadataAsync(token).ConfigureAwait(false))
        {
            RetryLater("MetadataRetryPending");
            return;
        }
        if (!IsWanted)
            return;
        SetPhase(RuntimePhase.ProviderCreation);
        // Stored before the client starts, so that StopProviderAsync finds the transport if the
        // rest of the start fails.
        transport = new PushRuntimeTransport(await CreateTransportAsync(factory, token).ConfigureAwait(false), main, options.Permissions);
        // Linked to lifetime and not to the start's token, whose time limit must not end a
        // provider that runs.
        providerLifetime = CancellationTokenSource.CreateLinkedTokenSource(lifetime.Token);
        await StartClientAsync(state.Identity!, transport, token).ConfigureAwait(false);
    }

    private async Task<IPushTransport> CreateTransportAsync(IPushTransportFactory factory, CancellationToken token)
    {
        var native = await main.InvokeAsync(factory.Create, token).ConfigureAwait(false);
        if (native is not null && native.Id == provider)
            return native;
        // The disposal gets no token of the start, so a start that has timed out meanwhile doesn't
        // skip it.
        if (native is IDisposable disposable)
            await main.InvokeAsync(
                () =>
                {
                    disposable.Dispose();
                    return true;
                },
                default).ConfigureAwait(false);
        throw new InvalidOperationException("Selected provider mismatch.");
    }

    private async Task StartClientAsync(PushInstallationIdentity identity, PushRuntimeTransport started, CancellationToken token)
    {
        var inbox = await main.InvokeAsync(() => options.InboxFactory(identity), token).ConfigureAwait(false)
            ?? throw new InvalidOperationException("A durable event inbox is required.");
        PushClientDesiredState wanted;
        long revision;
        // State and revision are read together. If revision 3 is taken here and the host sets 4
        // during registration, 3 is noted as applied and PublishBusinessStateAsync still sends 4.
        lock (gate)
            (wanted, revision) = (desired.ClientDesiredState, businessRevision);
        var states = new InMemoryPushDesiredStateStore();
        await states.SaveAsync(identity.InstallationId, wanted, token).ConfigureAwait(false);
        var sync = new ScopedSync(this, generation, identity.InstallationId, providerLifetime!.Token);
        // The field is set before InitializeAsync, so Snapshot already shows a registration that
        // is under way.
        var made = client = new PushClient(
            new PushTransportRegistry([new CapturedFactory(provider, started)]), inbox,
            new ScopedInstallationStore(this, generation, identity.InstallationId), sync, main, states, sync);
        // The handlers merely wake the pump; the work is done in its next round, under the
        // lifecycle semaphore.
        made.StateChanged += _ => Wake();
        made.MessageReceived += _ => Wake();
        made.NotificationOpened += _ => Wake();
        SetPhase(RuntimePhase.Registration);
        var init = new PushInitOptions(options.Profile) { RegistrationConsentGranted = ReadDesired().RegistrationConsentGranted };
        await made.InitializeAsync(init, token).ConfigureAwait(false);
        // InitializeAsync can return without being ready, and the wish can have changed while it
        // ran. Either way no half-started client may stay.
        if (!IsWanted || made.Snapshot.Initialization != PushInitializationState.Ready)
        {
            await StopProviderAsync().ConfigureAwait(false);
            if (!deleting && enabled)
                RetryLater("RegistrationRetryPending");
            return;
        }
        (initialSyncPending, appliedBusinessRevision) = (true, revision);
    }

    /// <summary>Stops a provider whose registration or permission is no longer what it started with.</summary>
    /// <returns>False: it is to start again later.</returns>
    private async Task<bool> CheckProviderAsync(CancellationToken token)
    {
        // Without a ready client there is nothing to compare; StepAsync starts one if client is
        // null.
        if (client?.Snapshot is not { Initialization: PushInitializationState.Ready } current)
            return true;
        if (PushRegistrationRecovery.ShouldRetry(current))
        {
            await StopProviderAsync().ConfigureAwait(false);
            RetryLater("RegistrationRetryPending");
            return false;
        }
        if (options.Permissions is not { } service)
            return true;
        SetPhase(RuntimePhase.PermissionObservation);
        var permission = await main.InvokeAsync(() => service.GetAsync(token), token).ConfigureAwait(false);
        // No answer, or Unavailable, leaves the provider running. After a stop for a changed
        // permission the result is still true: StepAsync then finds client null and starts again
        // in the same round.
        if (permission is not null && permission.State != PushPresentationAuthorizationState.Unavailable
            && permission.State != current.PresentationAuthorization)
            await StopProviderAsync().ConfigureAwait(false);
        return true;
    }

    /// <summary>
    /// Harmless when nothing runs: the generation rises and there is nothing to stop.
    /// </summary>
    private async Task StopProviderAsync()
    {
        SetPhase(RuntimePhase.ProviderStopping);
        // Raised before the first await, so the old client's next write already fails in
        // RequireLive.
        generation++;
        // The fields are emptied before anything can throw, so a second call doesn't stop the same
        // transport twice.
        var (stopped, ended) = (transport, providerLifetime);
        (client, transport, providerLifetime) = (null, null, null);
        try
        {
            if (ended is not null)
                await ended.CancelAsync().ConfigureAwait(false);
            if (stopped is null)
                return;
            try
            {
                // Without a token, for this also runs after a start that was cancelled. The
                // transport is disposed even if the stop fails.
                await stopped.StopAsync(default).ConfigureAwait(false);
            }
            finally
            {
                await stopped.DisposeAsync().ConfigureAwait(false);
            }
        }
        finally
        {
            ended?.Dispose();
        }
    }
}
