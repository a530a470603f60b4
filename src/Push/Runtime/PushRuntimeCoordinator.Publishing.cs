/*
 * Queues metadata, the deactivation, the business state and event reports, and follows what
 * becomes of the metadata. SetDesired counts revisions up, and the loops here send until the
 * applied revision has caught up. Direct writes into the backend go through ProduceAsync, which
 * lets one writer in at a time and refuses once a deletion or the end has begun. Waits for
 * completions run as tasks of their own, kept in completionReads so that StopBackendAsync can
 * await them. They take the monitor to write an outcome, and drop one that a newer submission has
 * overtaken.
 */
using Fablet.Engine;
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>What the server is told, and what the game is. Everything for the server only goes into the outbox here.</summary>
public sealed partial class PushRuntimeCoordinator
{
    /// <summary>
    /// The revision that was last queued, which doesn't mean that the server has accepted it. -1
    /// lies below the first revision, 0, so nothing counts as applied at the start.
    /// </summary>
    private long appliedMetadataRevision = -1;
    private long appliedBusinessRevision = -1;

    /// <summary>The server knows that this device wants no messages.</summary>
    private bool disabledSubmitted;

    private MetadataSyncPhase metadataSyncState;
    private MetadataFailure metadataFailure;
    /// <summary>
    /// Together with the backend below it says which submission the state and the failure describe.
    /// </summary>
    private long metadataSyncRevision = -1;
    private PushRuntimeBackend? metadataSyncBackend;

    /// <summary>Once in a run: a server that refuses everybody isn't to be asked without end.</summary>
    private bool hasBeenRefused;

    /// <summary>Waits for the ends of operations. The backend stops after them.</summary>
    private readonly List<Task> completionReads = [];

    private enum MetadataSyncPhase
    {
        NotQueued,
        Queued,
        Succeeded,
        Failed,
        Stopped,
    }

    /// <summary>
    /// FailureCategory casts PushSyncFailureKind plus one into this enum, so the order here has to
    /// follow that enum, with None in front and Unknown at the end.
    /// </summary>
    private enum MetadataFailure
    {
        None,
        Transient,
        Permanent,
        Authentication,
        Configuration,
        Conflict,
        InvalidRequest,
        Unknown,
    }

    /// <summary>
    /// Describes the newest submission. After StopAsync it stays at Stopped, since later outcomes
    /// are no longer written.
    /// </summary>
    public string MetadataSyncState
    {
        get
        {
            lock (gate)
                return metadataSyncState.ToString();
        }
    }

    public string MetadataFailureKind
    {
        get
        {
            lock (gate)
                return metadataFailure.ToString();
        }
    }

    /// <summary>
    /// A kind with the value 0 becomes 1, Transient. Undefined kinds and other exceptions become
    /// Unknown.
    /// </summary>
    private static MetadataFailure FailureCategory(Exception exception) =>
        exception is PushSyncException { Failure.Kind: var kind } && Enum.IsDefined(kind) ? (MetadataFailure)(kind + 1) : MetadataFailure.Unknown;

    /// <returns>False: it could not be queued.</returns>
    private async Task<bool> PublishMetadataAsync(CancellationToken token)
    {
        SetPhase(RuntimePhase.MetadataPersistence);
        // The host may set new metadata while a revision is written: if 5 arrives during 4, the
        // loop goes round once more.
        while (true)
        {
            if (!await PublishMetadataRevisionAsync(token).ConfigureAwait(false))
                return false;
            // Without an identity, or once deletion or the end has begun, the call above returns
            // true and applies nothing. Waiting for equal revisions alone would then never end.
            lock (gate)
                if (deleting || stopping || state is not { Identity: not null, IsDeleted: false } || metadataRevision == appliedMetadataRevision)
                    return true;
        }
    }

    /// <summary>
    /// True also means that there was nothing to do; a revision without metadata is noted as
    /// applied and the server isn't told.
    /// </summary>
    private async Task<bool> PublishMetadataRevisionAsync(CancellationToken token)
    {
        if (deleting || state is not { Identity: { } identity, IsDeleted: false })
            return true;
        long revision;
        PushClientMetadata? metadata;
        lock (gate)
            (revision, metadata) = (metadataRevision, desired.Metadata);
        if (appliedMetadataRevision == revision)
            return true;
        if (metadata is null)
        {
            appliedMetadataRevision = revision;
            return true;
        }
        try
        {
            // StepAsync publishes before it starts a provider, so the backend may not exist yet.
            await EnsureBackendAsync(token).ConfigureAwait(false);
            return await ProduceAsync(
                async () =>
                {
                    SetPhase(RuntimePhase.MetadataPersistence);
                    var receiver = backend!;
                    var submission = await receiver.Sync.UpdateClientMetadataAsync(identity.AppId, identity.InstallationId, metadata, token)
                        .ConfigureAwait(false);
                    ObserveMetadataSubmission(receiver, revision, submission);
                    // Noted after the submission has returned; if it throws, the revision stays
                    // open for the next round.
                    appliedMetadataRevision = revision;
                },
                token).ConfigureAwait(false);
        }
        catch (Exception exception) when (exception is not OperationCanceledException)
        {
            // A cancellation doesn't come here but goes up to TickAsync, as it says nothing about
            // the metadata.
            RecordMetadataSubmissionFailure(revision, FailureCategory(exception));
            return false;
        }
    }

    /// <summary>Writes into the backend, one writer at a time.</summary>
    /// <returns>False: a deletion or the end has begun, and nothing was written.</returns>
    private async Task<bool> ProduceAsync(Func<Task> write, CancellationToken token)
    {
        // The semaphore isn't reentrant: a write that itself awaits ProduceAsync or a write of
        // ScopedSync would wait for itself.
        await producers.WaitAsync(token).ConfigureAwait(false);
        try
        {
            // Asked after the wait, during which a deletion or the end can have begun.
            if (deleting || stopping)
                return false;
            await write().ConfigureAwait(false);
            return true;
        }
        finally
        {
            producers.Release();
        }
    }

    private void ObserveMetadataSubmission(PushRuntimeBackend receiver, long revision, PushSyncSubmission submission)
    {
        lock (gate)
        {
            // StopAsync sets stopping under the same monitor, so no read is added after
            // StopBackendAsync has copied the list.
            if (stopping)
                return;
            (metadataSyncRevision, metadataSyncBackend) = (revision, receiver);
            (metadataSyncState, metadataFailure) = (MetadataSyncPhase.Queued, MetadataFailure.None);
            // Task.Run keeps the wait itself out of the monitor. The outcome needs the monitor
            // too, so it can't be written before Queued.
            KeepCompletionRead(Task.Run(() => ObserveMetadataCompletionAsync(receiver, revision, submission)));
        }
    }

    /// <summary>Inside the monitor.</summary>
    private void KeepCompletionRead(Task read)
    {
        // Finished reads go with each new one, so the list doesn't grow with the number of
        // submissions.
        completionReads.RemoveAll(static one => one.IsCompleted);
        completionReads.Add(read);
    }

    private async Task ObserveMetadataCompletionAsync(PushRuntimeBackend receiver, long revision, PushSyncSubmission submission)
    {
        var outcome = (MetadataSyncPhase.Succeeded, MetadataFailure.None);
        try
        {
            await receiver.Sync.WaitForCompletionAsync(submission.Result.OperationId, lifetime.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (lifetime.IsCancellationRequested)
        {
            return;
        }
        catch (Exception exception)
        {
            // A cancellation that didn't come from lifetime ends up here too and counts as
            // Unknown.
            outcome = (MetadataSyncPhase.Failed, FailureCategory(exception));
            if (exception is PushSyncException { Failure.ErrorCode: "http_401" })
                await EnrollAnewAsync(submission.Result.InstallationId).Ended().ConfigureAwait(false);
        }
        // If 5 is queued before 4 fails, the failure of 4 is dropped. The revision alone isn't
        // enough: after a change of installation the same one goes to a new backend.
        lock (gate)
            if (!stopping && revision == metadataSyncRevision && ReferenceEquals(receiver, metadataSyncBackend))
                (metadataSyncState, metadataFailure) = outcome;
    }

    /// <summary>The server doesn't know this installation: when it enrolled, another one stood at the same address.</summary>
    private async Task EnrollAnewAsync(string installationId)
    {
        lock (gate)
        {
            if (hasBeenRefused)
                return;
            // Set before the await, so that two refusals at once don't both forget the
            // installation. It stays set if forgetting fails.
            hasBeenRefused = true;
        }
        await options.Enrollment.ForgetRefusedInstallationAsync(installationId, lifetime.Token).ConfigureAwait(false);
        // The next round refreshes the enrollment, and LeaveRefusedInstallationAsync drops the
        // backend if the id has changed.
        Wake();
    }

    private void RecordMetadataSubmissionFailure(long revision, MetadataFailure failure)
    {
        // The same revision may fail again and is then written anew; an older one doesn't replace
        // what is known of a newer.
        lock (gate)
            if (!stopping && revision >= metadataSyncRevision)
            {
                (metadataSyncRevision, metadataSyncBackend) = (revision, backend);
                (metadataSyncState, metadataFailure) = (MetadataSyncPhase.Failed, failure);
            }
    }

    private async Task DisableAsync(CancellationToken token)
    {
        await StopProviderAsync().ConfigureAwait(false);
        // StepAsync comes here in each round while push isn't wanted; the flag keeps it at one
        // request. Without an identity there is nothing to deactivate.
        if (state?.Identity is not { } identity || disabledSubmitted || deleting)
            return;
        await EnsureBackendAsync(token).ConfigureAwait(false);
        await ProduceAsync(
            async () =>
            {
                // Drawn inside the write, so no number is used up when ProduceAsync refuses.
                var clientSequence = await options.Enrollment.NextClientSequenceAsync(token).ConfigureAwait(false);
                var request = new PushEndpointDeactivationRequest(
                    identity.InstallationId, options.Profile, null, "runtime_registration_disabled", clientSequence, DateTimeOffset.UtcNow);
                await backend!.Sync.DeactivateAsync(request, token).ConfigureAwait(false);
                disabledSubmitted = true;
            },
            token).ConfigureAwait(false);
    }

    private async Task PublishBusinessStateAsync(CancellationToken token)
    {
        SetPhase(RuntimePhase.BusinessPersistence);
        // The flag falls after the sync has succeeded, so a failed one is repeated in the next
        // round.
        if (initialSyncPending)
        {
            await client!.SyncAsync(token).ConfigureAwait(false);
            initialSyncPending = false;
        }
        while (!deleting && !stopping && enabled && client is { } current)
        {
            long revision;
            PushClientDesiredState wanted;
            lock (gate)
                (revision, wanted) = (businessRevision, desired.ClientDesiredState);
            // StartClientAsync has noted the revision that the client started with, so this ends
            // at once unless the host has changed something since.
            if (revision == appliedBusinessRevision)
                return;
            await current.ApplyDesiredStateAsync(wanted, token).ConfigureAwait(false);
            appliedBusinessRevision = revision;
        }
    }

    /// <summary>An event reaches the game when its report is queued and the inbox has let it go: never twice.</summary>
    private async Task DrainInboxAsync(CancellationToken token)
    {
        SetPhase(RuntimePhase.EventDelivery);
        if (client is not { } current || !enabled || deleting)
            return;
        foreach (var value in current.GetPendingEvents())
        {
            // The preference can change between two events; the rest then stays in the inbox.
            if (!enabled || !ReferenceEquals(client, current))
                return;
            // The preference is read again inside the semaphore and once more afterwards. If it
            // has gone off, the event isn't acknowledged, even if its report is already queued.
            if (!await ProduceAsync(() => enabled ? ReportAsync(value, token) : Task.CompletedTask, token).ConfigureAwait(false) || !enabled)
                return;
            // Not among the producers: an event that arrives just now holds the inbox and wants to be a producer.
            await current.AcknowledgePendingEventAsync(value.EventId, token).ConfigureAwait(false);
            main.Post(() =>
            {
                // The post runs later on, so deletion and the end are checked once more.
                if (!deleting && !stopping)
                    PushListeners.InvokeSafely(EventPresented, value);
            });
        }
    }

    private async Task ReportAsync(PushPendingEvent value, CancellationToken token)
    {
        // Without a delivery id there is nothing to report, yet the event is still acknowledged
        // and shown to the game.
        if (string.IsNullOrWhiteSpace(value.Message.DeliveryId))
            return;
        var identity = state!.Identity!;
        try
        {
            var report = new PushEventReportRequest(
                value.EventId, value.Kind == PushPendingEventKind.Received ? PushEventReportKind.Received : PushEventReportKind.Opened,
                identity.AppId, identity.InstallationId, options.Profile.BackendBaseUrl, value.Message.DeliveryId, value.OccurredAt,
                value.Message.Data);
            // Failures other than those caught below go up to TickAsync, and the event stays
            // unacknowledged.
            await backend!.Sync.EnqueueAsync(report, token).ConfigureAwait(false);
        }
        catch (Exception exception) when (exception is ArgumentException
            or PushSyncException { Failure.Kind: PushSyncFailureKind.InvalidRequest })
        {
            // No later attempt would fare better, and the events behind it must not wait for ever.
            var code = (exception as PushSyncException)?.Failure.ErrorCode ?? "event_report_invalid";
            Log.Warning($"[PushRuntimeCoordinator] An event can't be reported: {code}");
        }
    }
}
