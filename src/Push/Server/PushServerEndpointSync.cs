using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Tells the push server of this installation, by way of its outbox: a call is answered as soon as the operation is stored, and a worker
/// delivers it. How it ended is asked for with <see cref="WaitForCompletionAsync"/>. Any thread.
/// </summary>
public sealed partial class PushServerEndpointSync : IPushEndpointSync, IPushEndpointSyncCompletionSource, IPushEventOutbox, IDisposable
{
    private static readonly TimeSpan LongestCompletionPause = TimeSpan.FromSeconds(10);

    private readonly PushServerClientOptions clientOptions;
    private readonly PushServerEndpointSyncOptions syncOptions;
    private readonly IPushOutboxStore store;
    private readonly IPushHttpTransport transport;
    private readonly IPushAuthorizationChallengeHandler? challengeHandler;
    private readonly PushHttpResponseClassifier classifier = new();
    private readonly string ownerId = Guid.NewGuid().ToString("N");
    private readonly CancellationTokenSource workerCancellation = new();
    private readonly SemaphoreSlim workSignal = new(0, 1);
    private readonly SemaphoreSlim submissionGate = new(1, 1);

    /// <summary>What was last submitted for an app and installation. Only touched behind the submission gate.</summary>
    private readonly Dictionary<(string AppId, string InstallationId), PushClientMetadata> metadata = [];
    private readonly Task workerTask;
    private readonly bool ownsTransport;
    private TaskCompletionSource progress = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private int disposed;
    private int ownedResourcesDisposed;

    /// <summary>Works from now on.</summary>
    /// <param name="authorizationProvider">Also renews refused credentials if it can.</param>
    public PushServerEndpointSync(
        PushServerClientOptions clientOptions, IPushOutboxStore store, IPushAuthorizationProvider? authorizationProvider,
        PushServerEndpointSyncOptions? syncOptions = null)
        : this(
            clientOptions, store, new PushHttpTransport(clientOptions, authorizationProvider),
            authorizationProvider as IPushAuthorizationChallengeHandler, syncOptions) => ownsTransport = true;

    internal PushServerEndpointSync(
        PushServerClientOptions clientOptions, IPushOutboxStore store, IPushHttpTransport transport,
        IPushAuthorizationChallengeHandler? challengeHandler, PushServerEndpointSyncOptions? syncOptions = null)
    {
        ArgumentNullException.ThrowIfNull(clientOptions);
        ArgumentNullException.ThrowIfNull(store);
        ArgumentNullException.ThrowIfNull(transport);
        this.clientOptions = clientOptions;
        this.store = store;
        this.transport = transport;
        this.challengeHandler = challengeHandler;
        this.syncOptions = syncOptions ?? new PushServerEndpointSyncOptions();
        this.syncOptions.ValidateFor(clientOptions);
        workerTask = Task.Run(() => RunWorkerAsync(workerCancellation.Token));
    }

    private readonly record struct Submission(PushOutboxOperation Operation, Action? OnStored = null);

    private static string NewOperationId() => Guid.NewGuid().ToString("N");

    private void RequireLive() => ObjectDisposedException.ThrowIf(Volatile.Read(ref disposed) != 0, this);

    public Task<PushSyncSubmission> UpsertAsync(PushEndpointSyncRequest request, CancellationToken cancellationToken = default)
    {
        RequireLive();
        PushServerOperationFactory.ValidateUpsertRequest(request, clientOptions);
        return SubmitAsync(
            async () =>
            {
                var known = await GetMetadataAsync(request.AppId!, request.InstallationId, cancellationToken).ConfigureAwait(false);
                return new Submission(
                    PushServerOperationFactory.CreateUpsert(request, clientOptions, NewOperationId(), DateTimeOffset.UtcNow, known),
                    () => Remember(request.AppId!, request.InstallationId, known));
            },
            cancellationToken);
    }

    public Task<PushSyncSubmission> DeactivateAsync(PushEndpointDeactivationRequest request, CancellationToken cancellationToken = default)
    {
        RequireLive();
        var operation = PushServerOperationFactory.CreateDeactivation(request, clientOptions, NewOperationId(), DateTimeOffset.UtcNow);
        return SubmitAsync(() => Task.FromResult(new Submission(operation)), cancellationToken);
    }

    public Task<PushSyncSubmission> DeleteInstallationAsync(
        PushInstallationDeletionRequest request, CancellationToken cancellationToken = default)
    {
        RequireLive();
        var operation = PushServerOperationFactory.CreateDeletion(request, clientOptions, NewOperationId(), DateTimeOffset.UtcNow);
        return SubmitAsync(
            () => Task.FromResult(new Submission(operation, () => metadata.Remove((request.AppId!, request.InstallationId)))),
            cancellationToken);
    }

    /// <param name="clientMetadata">What it doesn't say stays as it was.</param>
    public async Task<PushSyncSubmission> UpdateClientMetadataAsync(
        string appId, string installationId, PushClientMetadata clientMetadata, CancellationToken cancellationToken = default)
    {
        RequireLive();
        ArgumentNullException.ThrowIfNull(clientMetadata);
        if (string.IsNullOrWhiteSpace(appId))
            throw new ArgumentException("An app ID is required.", nameof(appId));
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("An installation ID is required.", nameof(installationId));
        return await SubmitAsync(
            async () =>
            {
                var previous = await GetMetadataAsync(appId, installationId, cancellationToken).ConfigureAwait(false);
                var merged = PushServerOperationFactory.MergeMetadata(previous, clientMetadata)!;
                return new Submission(
                    PushServerOperationFactory.CreateMetadataUpdate(
                        appId, installationId, clientOptions, NewOperationId(), DateTimeOffset.UtcNow, merged),
                    () => Remember(appId, installationId, merged));
            },
            cancellationToken).ConfigureAwait(false);
    }

    public async Task EnqueueAsync(PushEventReportRequest value, CancellationToken cancellationToken = default)
    {
        RequireLive();
        var operation = PushServerOperationFactory.CreateEvent(value, clientOptions, DateTimeOffset.UtcNow);
        await StoreAsync(operation, "event_outbox_enqueue_failed", cancellationToken).ConfigureAwait(false);
    }

    /// <summary>One submission at a time: each is made from what the one before has left.</summary>
    private async Task<PushSyncSubmission> SubmitAsync(
        Func<Task<Submission>> create, CancellationToken cancellationToken)
    {
        await submissionGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            RequireLive();
            var (operation, onStored) = await create().ConfigureAwait(false);
            await StoreAsync(operation, "outbox_enqueue_failed", cancellationToken).ConfigureAwait(false);
            onStored?.Invoke();
            return PushSyncSubmission.DurablyQueued(new PushSyncOperationResult(
                operation.OperationId, ToCoreKind(operation.Kind), operation.InstallationId, operation.ClientSequence));
        }
        finally
        {
            submissionGate.Release();
        }
    }

    private async Task StoreAsync(PushOutboxOperation operation, string failureCode, CancellationToken cancellationToken)
    {
        try
        {
            await store.EnqueueAsync(operation, cancellationToken).ConfigureAwait(false);
        }
        catch (Exception exception) when (exception is not (OperationCanceledException or PushSyncException))
        {
            throw StoreFailure(failureCode, exception);
        }
        SignalWork();
    }

    private void Remember(string appId, string installationId, PushClientMetadata? known)
    {
        if (known is not null)
            metadata[(appId, installationId)] = known;
    }

    /// <summary>After a restart the outbox still tells what was submitted last, whatever became of it.</summary>
    private async Task<PushClientMetadata?> GetMetadataAsync(string appId, string installationId, CancellationToken cancellationToken)
    {
        if (metadata.TryGetValue((appId, installationId), out var known))
            return known;
        var found = syncOptions.ClientMetadata;
        var records = await store.ListAsync(cancellationToken).ConfigureAwait(false);
        foreach (var operation in records.OrderBy(record => record.QueueOrdinal).Select(record => record.Operation))
            if (operation.InstallationId == installationId && operation.ServerBaseUrl == clientOptions.BaseUri.AbsoluteUri)
                foreach (var step in operation.Steps)
                    if (step.StepId == PushServerStepIds.PatchInstallation && step.PathSegments.Count == 5 && step.PathSegments[2] == appId)
                        found = PushServerOperationFactory.MergeMetadata(found, PushServerOperationFactory.ReadMetadata(step));
        return found;
    }

    /// <summary>Also works after the end of the synchroniser, as long as its store does.</summary>
    public async Task<PushSyncOperationResult> WaitForCompletionAsync(string operationId, CancellationToken cancellationToken = default)
    {
        if (string.IsNullOrWhiteSpace(operationId))
            throw new ArgumentException("A synchronization operation ID is required.", nameof(operationId));
        var pause = syncOptions.CompletionPollInterval;
        while (true)
        {
            cancellationToken.ThrowIfCancellationRequested();
            var nextProgress = Volatile.Read(ref progress).Task;
            PushOutboxRecord? record;
            try
            {
                record = await store.GetAsync(operationId, cancellationToken).ConfigureAwait(false);
            }
            catch (Exception exception) when (exception is not OperationCanceledException)
            {
                throw StoreFailure("outbox_read_failed", exception);
            }
            if (record is null)
                throw new PushSyncException(new PushSyncFailure(
                    PushSyncFailureKind.InvalidRequest, "outbox_operation_not_found",
                    "The durable synchronization operation was not found."));
            if (PushOutboxOperation.IsEventKind(record.Operation.Kind))
                throw new PushSyncException(new PushSyncFailure(
                    PushSyncFailureKind.InvalidRequest, "outbox_operation_not_endpoint_sync",
                    "The requested operation is an event report, not an endpoint synchronization."));
            if (record.State == PushOutboxOperationState.Succeeded)
                return ToCoreResult(record);
            if (record.State == PushOutboxOperationState.FailedPermanently)
                throw ToCoreFailure(record);
            // Our own worker says when it has come further. The looks in between are for another process, and become rare:
            // without a network this goes on for hours.
            using var wait = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
            await Task.WhenAny(nextProgress, Task.Delay(pause, wait.Token)).ConfigureAwait(false);
            await wait.CancelAsync().ConfigureAwait(false);
            pause = pause * 2 < LongestCompletionPause ? pause * 2 : LongestCompletionPause;
        }
    }

    private static PushSyncOperationKind ToCoreKind(PushOutboxOperationKind kind) => kind switch
    {
        PushOutboxOperationKind.UpsertEndpoint => PushSyncOperationKind.UpsertEndpoint,
        PushOutboxOperationKind.DeactivateEndpoint => PushSyncOperationKind.DeactivateEndpoint,
        PushOutboxOperationKind.DeleteInstallation => PushSyncOperationKind.DeleteInstallation,
        PushOutboxOperationKind.UpdateClientMetadata => PushSyncOperationKind.UpdateClientMetadata,
        _ => throw new ArgumentOutOfRangeException(nameof(kind)),
    };

    private static PushSyncOperationResult ToCoreResult(PushOutboxRecord record)
    {
        var operation = record.Operation;
        var answer = record.Steps.LastOrDefault(step => step.State == PushOutboxStepState.Acknowledged
            && (step.ServerRevision.HasValue || !string.IsNullOrWhiteSpace(step.ServerStatus)));
        var status = answer?.ServerStatus ?? operation.Kind switch
        {
            PushOutboxOperationKind.UpsertEndpoint => "active",
            PushOutboxOperationKind.DeactivateEndpoint => "disabled",
            PushOutboxOperationKind.DeleteInstallation => "deleted",
            _ => null,
        };
        return new PushSyncOperationResult(
            operation.OperationId, ToCoreKind(operation.Kind), operation.InstallationId, operation.ClientSequence, answer?.ServerRevision, status);
    }

    private static PushSyncException ToCoreFailure(PushOutboxRecord record)
    {
        var code = record.Steps
            .FirstOrDefault(step => step.State == PushOutboxStepState.FailedPermanently && !string.IsNullOrWhiteSpace(step.LastSafeCode))
            ?.LastSafeCode ?? "outbox_operation_failed";
        return new PushSyncException(new PushSyncFailure(FailureKind(code), code, "The durable push synchronization operation failed."));
    }

    internal static PushSyncFailureKind FailureKind(string code)
    {
        bool Starts(string text) => code.StartsWith(text, StringComparison.Ordinal);
        bool Contains(string text) => code.Contains(text, StringComparison.Ordinal);

        if (Starts("authorization") || code == "http_401")
            return PushSyncFailureKind.Authentication;
        if (Starts("backend_") || code is "http_403" or "transport_disposed")
            return PushSyncFailureKind.Configuration;
        if (Contains("stale") || Contains("conflict") || code is "idempotency_key_reused" or "installation_deleted")
            return PushSyncFailureKind.Conflict;
        if (Starts("retry_"))
            return PushSyncFailureKind.Transient;
        return Starts("http_4") || Contains("request") ? PushSyncFailureKind.InvalidRequest : PushSyncFailureKind.Permanent;
    }

    private static PushSyncException StoreFailure(string code, Exception cause)
    {
        var kind = cause switch
        {
            IOException => PushSyncFailureKind.Transient,
            PushOutboxProtectionException or PushOutboxCorruptionException or UnauthorizedAccessException => PushSyncFailureKind.Configuration,
            ArgumentException => PushSyncFailureKind.InvalidRequest,
            _ => PushSyncFailureKind.Permanent,
        };
        return new PushSyncException(new PushSyncFailure(kind, code, "The durable push outbox operation failed."), cause);
    }

    /// <summary>Ends when the worker has ended. Given up by the caller, the worker ends all the same.</summary>
    public async Task StopAsync(CancellationToken cancellationToken = default)
    {
        BeginDispose();
        await workerTask.WithCancellation(cancellationToken).ConfigureAwait(false);
        DisposeOwnedResources();
    }

    /// <summary>Doesn't wait for the worker.</summary>
    public void Dispose()
    {
        BeginDispose();
        if (workerTask.IsCompleted)
            DisposeOwnedResources();
        else
            workerTask.ContinueWith(
                _ => DisposeOwnedResources(), CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
    }

    private void BeginDispose()
    {
        if (Interlocked.Exchange(ref disposed, 1) != 0)
            return;
        _ = workerCancellation.CancelAsync();
        SignalWork();
    }

    private void DisposeOwnedResources()
    {
        if (Interlocked.Exchange(ref ownedResourcesDisposed, 1) != 0)
            return;
        if (ownsTransport)
            (transport as IDisposable)?.Dispose();
        workSignal.Dispose();
        workerCancellation.Dispose();
    }
}
