/*
 * Takes this device out of push, either by switching off its endpoint while the installation
 * stays, or by deleting the installation at the server and then on the device. Both ways send
 * under syncGate. A deletion takes desiredStateGate before it, so that no change of tags or
 * subscriptions is stored half way through. DeleteInstallationAsync raises lifecycleVersion and
 * sets deleteInProgress, then runs RetireAtServerAsync and RetireLocallyAsync in that order; a
 * throw from the first keeps the second from starting.
 */
namespace Tamberly.Beaconry.Core;

/// <summary>
/// Until the server has taken a deletion, every failure leads back to normal work. From then on the local half always runs to its end and
/// tells all its failures together.
/// </summary>
public sealed partial class PushClient
{
    /// <summary>
    /// Both bounds are themselves allowed: exactly 10 milliseconds and exactly 5 minutes pass the
    /// check in DeleteInstallationAsync.
    /// </summary>
    private static readonly TimeSpan ShortestProviderDeletion = TimeSpan.FromMilliseconds(10);
    private static readonly TimeSpan LongestProviderDeletion = TimeSpan.FromMinutes(5);

    /// <summary>
    /// Ends without an error, and without a request, when a deletion or newer work overtakes it
    /// before its turn comes.
    /// </summary>
    public async Task DeactivateCurrentEndpointAsync(string reason, CancellationToken cancellationToken = default)
    {
        if (string.IsNullOrWhiteSpace(reason))
            throw new ArgumentException("Deactivation reason cannot be empty.", nameof(reason));
        // The version is taken before the wait for syncGate, so that the comparison after the wait
        // shows whether anything newer came in between.
        WorkVersion version;
        lock (gate)
        {
            RequireInitializedLocked();
            if (deleteInProgress)
                return;
            version = BeginSyncIntentLocked();
        }
        await syncGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            lock (gate)
                if (deleteInProgress || version != VersionLocked)
                    return;
            await DeactivateEndpointUnderSyncGateAsync(reason, version, cancellationToken).ConfigureAwait(false);
        }
        catch (Exception exception)
        {
            // A cancellation during the request lands here too, since every exception is caught;
            // the caller still gets it.
            SetBackendFailureIfCurrent(version, exception, "Endpoint deactivation");
            throw;
        }
        finally
        {
            syncGate.Release();
        }
    }

    /// <summary>
    /// The caller must hold syncGate. Plain deactivation and deletion share this path and differ in
    /// the reason they send.
    /// </summary>
    private async Task DeactivateEndpointUnderSyncGateAsync(string reason, WorkVersion version, CancellationToken cancellationToken)
    {
        PushRegistration? current = null;
        // Checking the version and marking the state as syncing are one step. If the version is
        // stale, nothing is sent, and a deletion goes straight on to its own request.
        if (!ChangeIf(
            () => version == VersionLocked,
            () =>
            {
                current = registration;
                pendingSync = null;
                backendSync = PushBackendSyncState.Syncing;
            }))
            return;
        // Without a provider or a profile no request can be built, so no sequence number is drawn
        // and the state is left Dirty with the activation Unknown.
        if (providerId.IsEmpty || profile is not { } ownProfile)
        {
            Change(() =>
            {
                (endpointActivation, backendSync, lastError) = (PushEndpointActivationState.Unknown, PushBackendSyncState.Dirty, null);
                pendingSync = null;
            });
            return;
        }
        // The number goes out with the request and again into ValidateSubmission, so that the
        // answer is matched against this very request.
        var clientSequence = await installationStore.NextClientSequenceAsync(cancellationToken).ConfigureAwait(false);
        var request = new PushEndpointDeactivationRequest(
            installationId!, ownProfile, current, reason, clientSequence, DateTimeOffset.UtcNow);
        var submission = await endpointSync.DeactivateAsync(request, cancellationToken).ConfigureAwait(false);
        ValidateSubmission(submission, PushSyncOperationKind.DeactivateEndpoint, request.InstallationId, clientSequence);
        ApplySubmission(submission, version);
    }

    /// <summary>
    /// The token counts until the server has taken the deletion; the local half gets none, because
    /// stopping there would leave the device with an installation that the server has forgotten.
    /// </summary>
    public async Task DeleteInstallationAsync(PushDeleteOptions options, CancellationToken cancellationToken = default)
    {
        ArgumentNullException.ThrowIfNull(options);
        // The caller may still change the options that it has given.
        options = new PushDeleteOptions
        {
            DeleteProviderRegistration = options.DeleteProviderRegistration, RotateInstallationId = options.RotateInstallationId,
            ProviderDeletionTimeout = options.ProviderDeletionTimeout,
        };
        // The timeout matters only when the provider registration is to go: zero passes if
        // DeleteProviderRegistration is false.
        if (options.DeleteProviderRegistration
            && (options.ProviderDeletionTimeout < ShortestProviderDeletion || options.ProviderDeletionTimeout > LongestProviderDeletion))
            throw new ArgumentOutOfRangeException(
                nameof(options.ProviderDeletionTimeout), "Provider deletion timeout must be between 10 milliseconds and 5 minutes.");
        // This early check makes a second deletion fail at once instead of queueing behind the
        // first. It is repeated under desiredStateGate, since the state can change during the
        // wait.
        lock (gate)
            RequireDeletableLocked();
        await desiredStateGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            PushInstallationDeletionRequest request;
            WorkVersion version;
            Task callbacksDrained;
            lock (gate)
            {
                RequireDeletableLocked();
                // The id and profile are captured now, because ResetLocked replaces both before
                // the deletion is over.
                request = new PushInstallationDeletionRequest(installationId!, profile!, DateTimeOffset.UtcNow);
                // Raising the number makes earlier scopes and posted callbacks stale: a tag change
                // scoped at 4 no longer matches at 5. An overflow throws before any flag is set.
                lifecycleVersion = checked(lifecycleVersion + 1);
                version = BeginSyncIntentLocked();
                (transportEventLifecycleRetired, acceptTransportEvents, deleteInProgress) = (false, false, true);
                // Taken in the same lock that stops new callbacks from entering, so the task
                // covers every callback still running.
                callbacksDrained = GetEventCallbacksDrainedTaskLocked();
            }
            try
            {
                await syncGate.WaitAsync(cancellationToken).ConfigureAwait(false);
            }
            catch
            {
                // The flags are already set here. If a cancelled wait didn't undo them, the client
                // would go on refusing work as if it were being deleted.
                RollBackUncommittedDeletion();
                throw;
            }
            try
            {
                await RetireAtServerAsync(request, version, cancellationToken).ConfigureAwait(false);
                await RetireLocallyAsync(request.InstallationId, options, callbacksDrained).ConfigureAwait(false);
            }
            finally
            {
                syncGate.Release();
            }
        }
        finally
        {
            desiredStateGate.Release();
        }
    }

    private void RequireDeletableLocked()
    {
        RequireInitializedLocked();
        if (deleteInProgress)
            throw new InvalidOperationException("Installation deletion is already in progress.");
    }

    /// <summary>
    /// Needs syncGate. Returning normally means that the server took the deletion; any exception on
    /// the way restores normal work and goes on to the caller.
    /// </summary>
    private async Task RetireAtServerAsync(PushInstallationDeletionRequest request, WorkVersion version, CancellationToken cancellationToken)
    {
        try
        {
            await DeactivateEndpointUnderSyncGateAsync("installation_deleted", version, cancellationToken).ConfigureAwait(false);
            // A sync that the deactivation left pending has no purpose once the installation
            // itself is to go.
            lock (gate)
                pendingSync = null;
            var submission = await endpointSync.DeleteInstallationAsync(request, cancellationToken).ConfigureAwait(false);
            // The deletion request carries no client sequence, hence the 0.
            ValidateSubmission(submission, PushSyncOperationKind.DeleteInstallation, request.InstallationId, 0);
            lock (gate)
            {
                // From here an arriving event is discarded instead of being asked for again, and
                // callbacks held for the deleted installation are dropped.
                transportEventLifecycleRetired = true;
                deferredEventCallbacks.Clear();
            }
        }
        catch (Exception exception)
        {
            Change(() => (backendSync, lastError) = FailureOf(exception, "Installation deletion failed before the server committed it."));
            RollBackUncommittedDeletion();
            throw;
        }
    }

    /// <summary>The game hears of what has come meanwhile. Work from before the deletion stays stale.</summary>
    private void RollBackUncommittedDeletion()
    {
        // An event stored at lifecycle 4 may have a callback posted with 4, which is refused once
        // the deletion has raised the number to 5. It is therefore posted again with 5.
        List<PushPendingEvent> owed;
        long lifecycle;
        lock (gate)
        {
            (deleteInProgress, transportEventLifecycleRetired, acceptTransportEvents) = (false, false, transport is not null);
            (owed, lifecycle) = ([.. deferredEventCallbacks], lifecycleVersion);
        }
        // Posted outside the lock, because the dispatcher may run the action at once and game code
        // must not run while the lock is held.
        foreach (var value in owed)
            PublishDeferredEventCallback(value, lifecycle);
    }

    /// <summary>
    /// Failures inside Collect are gathered and the steps go on; a failure in a bare await ends in
    /// the catch below, with initialization set to Failed.
    /// </summary>
    private async Task RetireLocallyAsync(string deletedId, PushDeleteOptions options, Task callbacksDrained)
    {
        var faults = new List<Exception>();
        try
        {
            // The identity goes first, so that trouble in a later step doesn't leave the deleted
            // id in the store.
            var replacementId = await RetireIdentityAsync(deletedId, options.RotateInstallationId, faults).ConfigureAwait(false);
            await Collect(() => desiredStateStore.ClearAsync(deletedId, default), faults).ConfigureAwait(false);
            var current = transport;
            // Asked before the transport is stopped. A transport without this capability is
            // skipped, which doesn't count as a failure.
            if (options.DeleteProviderRegistration && current?.Capabilities.HasFlag(PushTransportCapabilities.DeleteProviderRegistration) == true)
                await Collect(() => DeleteProviderRegistrationWithTimeoutAsync(current, options.ProviderDeletionTimeout), faults).ConfigureAwait(false);
            await StopTransportSafelyAsync(current).ConfigureAwait(false);
            if (current is not null)
                await Collect(() => current.RetireInstallationEventsAsync(deletedId, default), faults).ConfigureAwait(false);
            DisposeTransportSafely(DetachTransport());
            // Callbacks already inside the game finish before the inbox is emptied and the state
            // is reset beneath them.
            await callbacksDrained.ConfigureAwait(false);
            await ClearInboxAfterEventBarrierAsync().ConfigureAwait(false);
            // This comes last because it clears deleteInProgress and initializeTask, which opens
            // the way to a new initialisation.
            Change(() => ResetLocked(replacementId));
        }
        catch (Exception exception)
        {
            Change(() =>
            {
                (acceptTransportEvents, deleteInProgress, pendingSync) = (false, false, null);
                (initialization, backendSync) = (PushInitializationState.Failed, PushBackendSyncState.RetryPending);
                // The state names just the exception type; the caller gets the exception itself.
                lastError = $"Server deletion was committed or durably queued, but local cleanup failed: {exception.GetType().Name}.";
            });
            throw;
        }
        // The state has already been reset when this throws. One failure becomes the inner
        // exception directly, two or more are wrapped together.
        if (faults.Count > 0)
            throw new InvalidOperationException(
                "The installation was retired, but one or more local cleanup operations failed.",
                faults.Count == 1 ? faults[0] : new AggregateException(faults));
    }

    /// <summary>
    /// The work is started inside the try, so an exception thrown before it returns a task is
    /// gathered as well.
    /// </summary>
    private static async Task Collect(Func<Task> work, List<Exception> faults)
    {
        try
        {
            await work().ConfigureAwait(false);
        }
        catch (Exception exception)
        {
            faults.Add(exception);
        }
    }

    /// <returns>The new id; null when there is none yet.</returns>
    private async Task<string?> RetireIdentityAsync(string deletedId, bool rotates, List<Exception> faults)
    {
        // A successful rotation gives the new id and leaves the store uncleared. If none was asked
        // for, or it failed, the store is cleared and null comes back. A failure of that clearing
        // isn't gathered but thrown.
        string? replacementId = null;
        if (rotates)
            await Collect(
                async () =>
                {
                    var made = await installationStore.RotateInstallationIdAsync(default).ConfigureAwait(false);
                    // A blank id, or the deleted one again, counts as a failed rotation and so
                    // leads to the clearing below.
                    if (string.IsNullOrWhiteSpace(made) || made == deletedId)
                        throw new InvalidOperationException("The installation store did not retire the deleted identity.");
                    replacementId = made;
                },
                faults).ConfigureAwait(false);
        if (replacementId is null)
            await installationStore.ClearAsync(default).ConfigureAwait(false);
        return replacementId;
    }

    /// <summary>
    /// The caller must hold the lock. lifecycleVersion is left alone, so that work from before the
    /// deletion can't match again.
    /// </summary>
    private void ResetLocked(string? replacementId)
    {
        installationId = replacementId;
        desiredState = PushClientDesiredState.Unspecified;
        (registration, lastError, providerId, pendingSync) = (null, null, default, null);
        (initialization, transportRegistration) = (PushInitializationState.NotStarted, PushTransportRegistrationState.Missing);
        (backendSync, endpointActivation) = (PushBackendSyncState.Clean, PushEndpointActivationState.Inactive);
        presentationAuthorization = PushPresentationAuthorizationState.NotDetermined;
        (initializeTask, profile, deleteInProgress) = (null, null, false);
    }

    /// <summary>
    /// Waits no longer than the timeout, then cancels the provider's work without waiting for it to
    /// stop.
    /// </summary>
    private static async Task DeleteProviderRegistrationWithTimeoutAsync(IPushTransport current, TimeSpan timeout)
    {
        using var deadline = new CancellationTokenSource();
        var deletion = current.DeleteProviderRegistrationAsync(deadline.Token)
            ?? throw new InvalidOperationException("The push transport returned no provider-deletion task.");
        try
        {
            // The filter below tells two timeouts apart: one thrown by the provider has completed
            // the task and goes to the caller as it is, while ours leaves the task running.
            await deletion.WaitAsync(timeout).ConfigureAwait(false);
            return;
        }
        catch (TimeoutException) when (!deletion.IsCompleted)
        {
            deletion.Observe();
        }
        try
        {
            await deadline.CancelAsync().ConfigureAwait(false);
        }
        catch (Exception)
        {
            // Whoever listened to the deadline failed; the deletion is given up all the same.
        }
        throw new TimeoutException("Provider registration deletion exceeded its cleanup deadline.");
    }
}
