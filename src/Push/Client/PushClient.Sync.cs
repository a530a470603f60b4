namespace Tamberly.Beaconry.Core;

public sealed partial class PushClient
{
    /// <summary>What the newest run has left in the queue, and for which version.</summary>
    private (PushSyncOperationResult Operation, WorkVersion Version)? pendingSync;

    /// <summary>Every wish to synchronise supersedes the ones before: the last run brings everything.</summary>
    private WorkVersion BeginSyncIntentLocked()
    {
        syncIntentVersion = checked(syncIntentVersion + 1);
        pendingSync = null;
        return VersionLocked;
    }

    public Task SyncAsync(CancellationToken cancellationToken = default)
    {
        WorkVersion version;
        lock (gate)
        {
            RequireInitializedLocked();
            if (deleteInProgress)
                return Task.CompletedTask;
            version = BeginSyncIntentLocked();
        }
        return SyncCurrentEndpointAsync(version, cancellationToken);
    }

    private async Task SyncCurrentEndpointAsync(WorkVersion version, CancellationToken cancellationToken)
    {
        await syncGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            PushRegistration? current = null;
            var isCurrent = ChangeIf(
                () => !deleteInProgress && version == VersionLocked,
                () =>
                {
                    current = registration;
                    pendingSync = null;
                    backendSync = current is not null ? PushBackendSyncState.Syncing
                        : desiredState.IsAnythingSpecified ? PushBackendSyncState.Dirty
                        : PushBackendSyncState.Clean;
                });
            if (!isCurrent || current is null)
                return;
            try
            {
                await SubmitEndpointAsync(current, version, cancellationToken).ConfigureAwait(false);
            }
            catch (Exception exception)
            {
                SetBackendFailureIfCurrent(version, exception, "Endpoint synchronization");
                throw;
            }
        }
        finally
        {
            syncGate.Release();
        }
    }

    private async Task SubmitEndpointAsync(PushRegistration current, WorkVersion version, CancellationToken cancellationToken)
    {
        var clientSequence = await installationStore.NextClientSequenceAsync(cancellationToken).ConfigureAwait(false);
        PushEndpointSyncRequest request;
        lock (gate)
        {
            if (deleteInProgress || version != VersionLocked)
                return;
            var wanted = desiredState;
            request = new PushEndpointSyncRequest(
                installationId!, profile!, current, wanted.Tags, wanted.Subscriptions, clientSequence, DateTimeOffset.UtcNow, wanted.Revision,
                wanted.TagsSpecified, wanted.SubscriptionsSpecified, wanted.PresentationAuthorizationSpecified,
                wanted.PresentationAuthorizationState, wanted.PresentationAuthorizationFeatures, wanted.PresentationAuthorizationObservedAt);
        }
        var submission = await endpointSync.UpsertAsync(request, cancellationToken).ConfigureAwait(false);
        ValidateSubmission(submission, PushSyncOperationKind.UpsertEndpoint, request.InstallationId, clientSequence);
        ApplySubmission(submission, version);
    }

    private void SetBackendFailureIfCurrent(WorkVersion version, Exception exception, string work) => ChangeIf(
        () => version == VersionLocked,
        () =>
        {
            pendingSync = null;
            (backendSync, lastError) = exception is OperationCanceledException
                ? (PushBackendSyncState.Dirty, work + " was canceled.")
                : FailureOf(exception, work + " failed.");
        });

    private static (PushBackendSyncState State, string Error) FailureOf(Exception exception, string otherwise) => exception is PushSyncException known
        ? (known.Failure.IsTransient ? PushBackendSyncState.RetryPending : PushBackendSyncState.Failed,
            $"{known.Failure.ErrorCode}: {known.Failure.Message}")
        : (PushBackendSyncState.RetryPending, otherwise);

    private static void ValidateSubmission(
        PushSyncSubmission? submission, PushSyncOperationKind kind, string expectedInstallationId, long clientSequence)
    {
        if (submission?.Result is not { } result || result.Kind != kind || result.InstallationId != expectedInstallationId
            || result.ClientSequence != clientSequence)
            throw new PushSyncException(new PushSyncFailure(
                PushSyncFailureKind.InvalidRequest, "sync_contract_mismatch",
                "The endpoint synchronizer returned a result for a different operation."));
    }

    private void ApplySubmission(PushSyncSubmission submission, WorkVersion version)
    {
        var result = submission.Result;
        var isObserved = false;
        ChangeIf(
            () => version == VersionLocked,
            () =>
            {
                (backendSync, endpointActivation) = submission.Disposition switch
                {
                    PushSyncSubmissionDisposition.Committed => (PushBackendSyncState.Clean, ActivationAfter(result.Kind)),
                    PushSyncSubmissionDisposition.DurablyQueued => (PushBackendSyncState.RetryPending, PushEndpointActivationState.Unknown),
                    PushSyncSubmissionDisposition.LocalOnly => (PushBackendSyncState.Dirty, PushEndpointActivationState.Unknown),
                    _ => throw new InvalidOperationException("Unknown synchronization submission disposition."),
                };
                lastError = null;
                var isQueued = submission.Disposition == PushSyncSubmissionDisposition.DurablyQueued;
                pendingSync = isQueued ? (result, version) : null;
                isObserved = isQueued && !deleteInProgress && syncCompletionSource is not null;
            });
        if (isObserved)
            _ = ObserveQueuedCompletionAsync(result, version);
    }

    private static PushEndpointActivationState ActivationAfter(PushSyncOperationKind kind) =>
        kind == PushSyncOperationKind.UpsertEndpoint ? PushEndpointActivationState.Active : PushEndpointActivationState.Inactive;

    /// <summary>Waits until a queued operation has reached the server. Its end counts only while nothing newer was asked for.</summary>
    private async Task ObserveQueuedCompletionAsync(PushSyncOperationResult queued, WorkVersion version)
    {
        try
        {
            var completed = await syncCompletionSource!.WaitForCompletionAsync(queued.OperationId, default).ConfigureAwait(false);
            if (completed is null || !IsSameOperation(completed, queued))
                return;
            ChangeIf(
                IsStillPendingLocked,
                () =>
                {
                    (backendSync, endpointActivation, lastError) = (PushBackendSyncState.Clean, ActivationAfter(completed.Kind), null);
                    pendingSync = null;
                });
        }
        catch (Exception exception)
        {
            ChangeIf(
                IsStillPendingLocked,
                () =>
                {
                    (backendSync, lastError) = FailureOf(exception, "Queued endpoint synchronization failed.");
                    if (backendSync == PushBackendSyncState.Failed)
                        pendingSync = null;
                });
        }

        bool IsStillPendingLocked() =>
            !deleteInProgress && version == VersionLocked && pendingSync is { } pending && pending.Version == version
            && IsSameOperation(pending.Operation, queued) && queued.InstallationId == installationId;
    }

    private static bool IsSameOperation(PushSyncOperationResult first, PushSyncOperationResult second) =>
        first.OperationId == second.OperationId && first.Kind == second.Kind && first.InstallationId == second.InstallationId
        && first.ClientSequence == second.ClientSequence;
}
