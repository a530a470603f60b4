namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// The durable queue of one installation's server operations. What was answered survives any crash. Any thread; every instant comes from
/// the caller.
/// </summary>
public interface IPushOutboxStore
{
    /// <summary>The same operation again is answered with the record that is there.</summary>
    /// <exception cref="InvalidOperationException">The id stands for something else, the outbox is full, or a deletion is queued.</exception>
    Task<PushOutboxRecord> EnqueueAsync(PushOutboxOperation operation, CancellationToken cancellationToken = default);

    Task<PushOutboxRecord?> GetAsync(string operationId, CancellationToken cancellationToken = default);

    /// <summary>All records in the order of the queue, ended ones included.</summary>
    Task<IReadOnlyList<PushOutboxRecord>> ListAsync(CancellationToken cancellationToken = default);

    /// <summary>What could be claimed now: of each installation at most the first pending operation.</summary>
    Task<IReadOnlyList<PushOutboxRecord>> ListDispatchableAsync(DateTimeOffset now, CancellationToken cancellationToken = default);

    /// <summary>Null when nothing is due.</summary>
    Task<PushOutboxRecord?> TryClaimDispatchableAsync(
        DateTimeOffset now, TimeSpan leaseDuration, string ownerId, CancellationToken cancellationToken = default);

    Task<PushOutboxRecord> RenewClaimAsync(
        string operationId, string ownerId, DateTimeOffset now, TimeSpan leaseDuration, CancellationToken cancellationToken = default);

    Task ReleaseClaimAsync(string operationId, string ownerId, CancellationToken cancellationToken = default);

    /// <summary>This and the next three end the claim.</summary>
    Task<PushOutboxRecord> RecordRetryAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset attemptedAt, DateTimeOffset nextAttemptAt, string safeCode,
        CancellationToken cancellationToken = default);

    Task<PushOutboxRecord> RecordAuthenticationRefreshAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset attemptedAt, DateTimeOffset nextAttemptAt,
        CancellationToken cancellationToken = default);

    Task<PushOutboxRecord> AcknowledgeStepAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset acknowledgedAt, CancellationToken cancellationToken = default,
        long? serverRevision = null, string? serverStatus = null);

    Task<PushOutboxRecord> FailStepPermanentlyAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset failedAt, string safeCode,
        CancellationToken cancellationToken = default);

    /// <summary>Forgets what succeeded before that time. Deletions and failures stay.</summary>
    /// <returns>How many.</returns>
    Task<int> PruneSucceededAsync(DateTimeOffset completedBefore, CancellationToken cancellationToken = default);
}
