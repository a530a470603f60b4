namespace Tamberly.Beaconry.Core;

/// <summary>
/// Tells the push server of this device. The result describes the operation that was asked for; a failure of the server or of the queue is
/// a <see cref="PushSyncException"/>.
/// </summary>
public interface IPushEndpointSync
{
    Task<PushSyncSubmission> UpsertAsync(PushEndpointSyncRequest request, CancellationToken cancellationToken);

    Task<PushSyncSubmission> DeactivateAsync(PushEndpointDeactivationRequest request, CancellationToken cancellationToken);

    Task<PushSyncSubmission> DeleteInstallationAsync(PushInstallationDeletionRequest request, CancellationToken cancellationToken);
}

/// <summary>A synchroniser that is this too can tell how a queued operation ended.</summary>
public interface IPushEndpointSyncCompletionSource
{
    /// <exception cref="PushSyncException">It failed for good.</exception>
    Task<PushSyncOperationResult> WaitForCompletionAsync(string operationId, CancellationToken cancellationToken);
}

/// <summary>Takes reports of received and opened notifications.</summary>
public interface IPushEventOutbox
{
    /// <summary>Ends when the report is stored for delivery.</summary>
    Task EnqueueAsync(PushEventReportRequest value, CancellationToken cancellationToken);
}

/// <summary>For a client without a server: every operation ends here.</summary>
public sealed class NoOpPushEndpointSync : IPushEndpointSync
{
    public Task<PushSyncSubmission> UpsertAsync(PushEndpointSyncRequest request, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(request);
        return Answer(PushSyncOperationKind.UpsertEndpoint, request.InstallationId, request.ClientSequence, cancellationToken);
    }

    public Task<PushSyncSubmission> DeactivateAsync(PushEndpointDeactivationRequest request, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(request);
        return Answer(PushSyncOperationKind.DeactivateEndpoint, request.InstallationId, request.ClientSequence, cancellationToken);
    }

    public Task<PushSyncSubmission> DeleteInstallationAsync(PushInstallationDeletionRequest request, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(request);
        return Answer(PushSyncOperationKind.DeleteInstallation, request.InstallationId, 0, cancellationToken);
    }

    private static Task<PushSyncSubmission> Answer(
        PushSyncOperationKind kind, string installationId, long clientSequence, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        var result = new PushSyncOperationResult(Guid.NewGuid().ToString("N"), kind, installationId, clientSequence);
        return Task.FromResult(PushSyncSubmission.LocalOnly(result));
    }
}
