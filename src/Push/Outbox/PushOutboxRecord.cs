namespace Tamberly.Beaconry.ServerClient;

/// <summary>Follows from the states of the steps.</summary>
public enum PushOutboxOperationState
{
    Pending = 0,
    Succeeded = 1,
    FailedPermanently = 2,
}

/// <summary>Stored by value.</summary>
public enum PushOutboxStepState
{
    Pending = 0,
    Acknowledged = 1,
    FailedPermanently = 2,
}

/// <summary>How far one step had come when the store answered.</summary>
public sealed class PushOutboxStepRecord(
    PushOutboxStep step,
    PushOutboxStepState state,
    int attemptCount,
    int authenticationRefreshCount,
    DateTimeOffset? lastAttemptAt,
    DateTimeOffset? nextAttemptAt,
    DateTimeOffset? terminalAt,
    string? lastSafeCode,
    long? serverRevision,
    string? serverStatus)
{
    public const int MaximumServerStatusLength = 64;

    public PushOutboxStep Step { get; } = step ?? throw new ArgumentNullException(nameof(step));

    public PushOutboxStepState State { get; } = state;

    public int AttemptCount { get; } = attemptCount;

    /// <summary>1 when the one renewal of the credential that a step gets was used.</summary>
    public int AuthenticationRefreshCount { get; } = authenticationRefreshCount;

    public DateTimeOffset? LastAttemptAt { get; } = lastAttemptAt;

    public DateTimeOffset? NextAttemptAt { get; } = nextAttemptAt;

    public DateTimeOffset? TerminalAt { get; } = terminalAt;

    public string? LastSafeCode { get; } = lastSafeCode;

    public long? ServerRevision { get; } = serverRevision;

    public string? ServerStatus { get; } = serverStatus;
}

/// <summary>How far an operation had come when the store answered.</summary>
public sealed class PushOutboxRecord(
    PushOutboxOperation operation,
    long queueOrdinal,
    PushOutboxOperationState state,
    DateTimeOffset? terminalAt,
    string? leaseOwnerId,
    DateTimeOffset? leaseAcquiredAt,
    DateTimeOffset? leaseExpiresAt,
    IEnumerable<PushOutboxStepRecord> steps)
{
    public PushOutboxOperation Operation { get; } = operation ?? throw new ArgumentNullException(nameof(operation));

    /// <summary>Grows with every operation queued and is never used again.</summary>
    public long QueueOrdinal { get; } = queueOrdinal;

    public PushOutboxOperationState State { get; } = state;

    public DateTimeOffset? TerminalAt { get; } = terminalAt;

    public string? LeaseOwnerId { get; } = leaseOwnerId;

    public DateTimeOffset? LeaseAcquiredAt { get; } = leaseAcquiredAt;

    public DateTimeOffset? LeaseExpiresAt { get; } = leaseExpiresAt;

    public IReadOnlyList<PushOutboxStepRecord> Steps { get; } = steps.ToList().AsReadOnly();

    /// <summary>The step to send next. Null when the operation has ended.</summary>
    public PushOutboxStepRecord? NextPendingStep =>
        State == PushOutboxOperationState.Pending ? Steps.FirstOrDefault(step => step.State == PushOutboxStepState.Pending) : null;

    public override string ToString() => FormattableString.Invariant(
        $"Outbox record ({Operation.Kind}, state={State}, ordinal={QueueOrdinal}, leased={(LeaseOwnerId is null ? "false" : "true")})");
}
