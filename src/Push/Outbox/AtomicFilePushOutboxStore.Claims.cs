namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Who works on what. A claim keeps an operation to one worker for a while without holding any lock; when its time is over it counts no
/// more, and nothing has to be cleaned up.
/// </summary>
public sealed partial class AtomicFilePushOutboxStore
{
    public static readonly TimeSpan MinimumLeaseDuration = TimeSpan.FromSeconds(1);
    public static readonly TimeSpan MaximumLeaseDuration = TimeSpan.FromHours(1);

    public Task<IReadOnlyList<PushOutboxRecord>> ListDispatchableAsync(DateTimeOffset now, CancellationToken cancellationToken = default) =>
        Run(
            () => PushOutboxValidation.ValidateTimestamp(now, nameof(now)),
            state => (IReadOnlyList<PushOutboxRecord>)Dispatchable(state, now).Select(record => record.ToSnapshot()).ToList().AsReadOnly(),
            cancellationToken);

    private static IEnumerable<PushOutboxJournalRecord> Dispatchable(PushOutboxJournalState state, DateTimeOffset now)
    {
        var installations = new HashSet<string>(StringComparer.Ordinal);
        return state.Records.Where(record => record.State == PushOutboxOperationState.Pending
            && installations.Add(record.Operation.InstallationId)
            && (!(record.LeaseExpiresAt > now) || IsAhead(record.LeaseAcquiredAt, now))
            && (!(record.CurrentStep!.NextAttemptAt > now) || IsAhead(record.CurrentStep.LastAttemptAt, now)));
    }

    /// <summary>Noted while the machine's clock was ahead: nobody waits until the date has caught up. A little ahead is whoever was quicker to get the lock.</summary>
    private static bool IsAhead(DateTimeOffset? time, DateTimeOffset now) => time > now + MaximumLeaseDuration;

    public Task<PushOutboxRecord?> TryClaimDispatchableAsync(
        DateTimeOffset now, TimeSpan leaseDuration, string ownerId, CancellationToken cancellationToken = default)
    {
        DateTimeOffset expiry = default;
        return Run(
            () =>
            {
                PushOutboxValidation.ValidateTimestamp(now, nameof(now));
                RequireLease(leaseDuration);
                PushOutboxValidation.RequireIdentifier(ownerId, nameof(ownerId), IdBytes);
                expiry = Expiry(now, leaseDuration);
            },
            state =>
            {
                var record = Dispatchable(state, now).FirstOrDefault();
                if (record is null)
                    return null;
                cancellationToken.ThrowIfCancellationRequested();
                record.LeaseOwnerId = ownerId;
                record.LeaseAcquiredAt = now;
                record.LeaseExpiresAt = expiry;
                Save(state);
                return record.ToSnapshot();
            },
            cancellationToken);
    }

    public Task<PushOutboxRecord> RenewClaimAsync(
        string operationId, string ownerId, DateTimeOffset now, TimeSpan leaseDuration, CancellationToken cancellationToken = default)
    {
        DateTimeOffset expiry = default;
        return Run(
            () =>
            {
                PushOutboxValidation.RequireIdentifier(operationId, nameof(operationId), IdBytes);
                PushOutboxValidation.RequireIdentifier(ownerId, nameof(ownerId), IdBytes);
                PushOutboxValidation.ValidateTimestamp(now, nameof(now));
                RequireLease(leaseDuration);
                expiry = Expiry(now, leaseDuration);
            },
            state =>
            {
                var record = FindRecord(state, operationId);
                RequireActiveClaim(record, ownerId, now);
                cancellationToken.ThrowIfCancellationRequested();
                record.LeaseAcquiredAt = now;
                record.LeaseExpiresAt = expiry;
                Save(state);
                return record.ToSnapshot();
            },
            cancellationToken);
    }

    public Task ReleaseClaimAsync(string operationId, string ownerId, CancellationToken cancellationToken = default) => Run(
        () =>
        {
            PushOutboxValidation.RequireIdentifier(operationId, nameof(operationId), IdBytes);
            PushOutboxValidation.RequireIdentifier(ownerId, nameof(ownerId), IdBytes);
        },
        state =>
        {
            var record = FindRecord(state, operationId);
            RequireOwner(record, ownerId);
            cancellationToken.ThrowIfCancellationRequested();
            record.ClearLease();
            Save(state);
            return true;
        },
        cancellationToken);

    public Task<PushOutboxRecord> RecordRetryAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset attemptedAt, DateTimeOffset nextAttemptAt, string safeCode,
        CancellationToken cancellationToken = default) => UpdateStep(
        operationId, stepId, ownerId, attemptedAt,
        () =>
        {
            RequireOrder(attemptedAt, nextAttemptAt);
            PushOutboxValidation.RequireSafeCode(safeCode, nameof(safeCode));
        },
        (_, step) =>
        {
            step.NextAttemptAt = nextAttemptAt;
            step.TerminalAt = null;
            step.LastSafeCode = safeCode;
        },
        cancellationToken);

    public Task<PushOutboxRecord> RecordAuthenticationRefreshAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset attemptedAt, DateTimeOffset nextAttemptAt,
        CancellationToken cancellationToken = default) => UpdateStep(
        operationId, stepId, ownerId, attemptedAt,
        () => RequireOrder(attemptedAt, nextAttemptAt),
        (_, step) =>
        {
            if (step.AuthenticationRefreshCount != 0)
                throw new InvalidOperationException("The authorization refresh allowance has already been used.");
            step.AuthenticationRefreshCount = 1;
            step.NextAttemptAt = nextAttemptAt;
            step.TerminalAt = null;
            step.LastSafeCode = "authorization_refreshed";
        },
        cancellationToken);

    public Task<PushOutboxRecord> AcknowledgeStepAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset acknowledgedAt, CancellationToken cancellationToken = default,
        long? serverRevision = null, string? serverStatus = null) => UpdateStep(
        operationId, stepId, ownerId, acknowledgedAt,
        () =>
        {
            if (serverRevision < 0)
                throw new ArgumentOutOfRangeException(nameof(serverRevision), "The server revision cannot be negative.");
            if (serverStatus is null)
                return;
            PushOutboxValidation.RequireSafeCode(serverStatus, nameof(serverStatus));
            if (serverStatus.Length > PushOutboxStepRecord.MaximumServerStatusLength)
                throw new ArgumentOutOfRangeException(nameof(serverStatus), "The server status exceeds its length limit.");
        },
        (record, step) =>
        {
            step.State = PushOutboxStepState.Acknowledged;
            step.NextAttemptAt = null;
            step.TerminalAt = acknowledgedAt;
            step.LastSafeCode = null;
            step.ServerRevision = serverRevision;
            step.ServerStatus = serverStatus;
            if (record.CurrentStep is null)
                record.TerminalAt = acknowledgedAt;
        },
        cancellationToken);

    public Task<PushOutboxRecord> FailStepPermanentlyAsync(
        string operationId, string stepId, string ownerId, DateTimeOffset failedAt, string safeCode,
        CancellationToken cancellationToken = default) => UpdateStep(
        operationId, stepId, ownerId, failedAt,
        () => PushOutboxValidation.RequireSafeCode(safeCode, nameof(safeCode)),
        (record, step) =>
        {
            step.State = PushOutboxStepState.FailedPermanently;
            step.NextAttemptAt = null;
            step.TerminalAt = failedAt;
            step.LastSafeCode = safeCode;
            record.TerminalAt = failedAt;
        },
        cancellationToken);

    private Task<PushOutboxRecord> UpdateStep(
        string operationId, string stepId, string ownerId, DateTimeOffset attemptedAt, Action check,
        Action<PushOutboxJournalRecord, PushOutboxJournalStep> change, CancellationToken cancellationToken) => Run(
        () =>
        {
            PushOutboxValidation.RequireIdentifier(operationId, nameof(operationId), IdBytes);
            PushOutboxValidation.RequireIdentifier(stepId, nameof(stepId), IdBytes);
            PushOutboxValidation.RequireIdentifier(ownerId, nameof(ownerId), IdBytes);
            PushOutboxValidation.ValidateTimestamp(attemptedAt, nameof(attemptedAt));
            check();
        },
        state =>
        {
            var record = FindRecord(state, operationId);
            if (record.State != PushOutboxOperationState.Pending)
                throw new InvalidOperationException("A terminal outbox operation cannot be updated.");
            RequireActiveClaim(record, ownerId, attemptedAt);
            var head = state.Records.Find(other => other.State == PushOutboxOperationState.Pending
                && other.Operation.InstallationId == record.Operation.InstallationId);
            if (head != record)
                throw new InvalidOperationException("Only the FIFO head for an installation can be updated.");
            var step = record.GetCurrentStep(stepId);
            cancellationToken.ThrowIfCancellationRequested();
            step.AttemptCount = checked(step.AttemptCount + 1);
            step.LastAttemptAt = attemptedAt;
            change(record, step);
            record.ClearLease();
            Save(state);
            return record.ToSnapshot();
        },
        cancellationToken);

    private static void RequireLease(TimeSpan leaseDuration)
    {
        if (leaseDuration < MinimumLeaseDuration || leaseDuration > MaximumLeaseDuration)
            throw new ArgumentOutOfRangeException(nameof(leaseDuration), "Outbox leases must be between one second and one hour.");
    }

    private static DateTimeOffset Expiry(DateTimeOffset now, TimeSpan leaseDuration)
    {
        try
        {
            return now + leaseDuration;
        }
        catch (ArgumentOutOfRangeException)
        {
            throw new ArgumentOutOfRangeException(
                nameof(leaseDuration), "The outbox lease expiration is outside the supported timestamp range.");
        }
    }

    private static void RequireOrder(DateTimeOffset attemptedAt, DateTimeOffset nextAttemptAt)
    {
        if (nextAttemptAt < attemptedAt)
            throw new ArgumentException("The next attempt cannot precede the recorded attempt.", nameof(nextAttemptAt));
    }

    private static PushOutboxJournalRecord FindRecord(PushOutboxJournalState state, string operationId) =>
        state.Records.Find(record => record.Operation.OperationId == operationId)
        ?? throw new KeyNotFoundException("The outbox operation was not found.");

    private static void RequireOwner(PushOutboxJournalRecord record, string ownerId)
    {
        if (record.LeaseOwnerId != ownerId)
            throw new InvalidOperationException("The outbox claim is not owned by this worker.");
    }

    private static void RequireActiveClaim(PushOutboxJournalRecord record, string ownerId, DateTimeOffset instant)
    {
        RequireOwner(record, ownerId);
        if (!(record.LeaseExpiresAt > instant))
            throw new InvalidOperationException("The outbox claim has expired.");
        if (!(record.LeaseAcquiredAt <= instant))
            throw new InvalidOperationException("The outbox claim timestamp precedes its acquisition.");
    }
}
