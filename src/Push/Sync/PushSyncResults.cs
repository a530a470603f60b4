/*
 * Describes how a push server operation stands. PushSyncSubmission answers the call itself and
 * pairs a PushSyncOperationResult with how far the operation had come; PushSyncException carries a
 * PushSyncFailure when it went wrong. The constructors check their arguments and the properties
 * have no setters, so an object that exists keeps to these rules.
 */
namespace Tamberly.Beaconry.Core;

public enum PushSyncOperationKind
{
    UpsertEndpoint = 0,
    DeactivateEndpoint = 1,
    DeleteInstallation = 2,
    UpdateClientMetadata = 3,
}

public enum PushSyncSubmissionDisposition
{
    /// <summary>The server has it.</summary>
    Committed = 0,

    /// <summary>It is stored and will be delivered.</summary>
    DurablyQueued = 1,

    /// <summary>No server will see it.</summary>
    LocalOnly = 2,
}

/// <summary>
/// Transient is the one kind for which PushSyncFailure.IsTransient is true; a new kind that is
/// worth repeating has to be added there as well.
/// </summary>
public enum PushSyncFailureKind
{
    Transient = 0,
    Permanent = 1,
    Authentication = 2,
    Configuration = 3,
    Conflict = 4,
    InvalidRequest = 5,
}

/// <summary>Which operation a submission or its end belongs to.</summary>
public sealed class PushSyncOperationResult
{
    public PushSyncOperationResult(
        string operationId, PushSyncOperationKind kind, string installationId, long clientSequence, long? serverRevision = null,
        string? serverStatus = null)
    {
        if (string.IsNullOrWhiteSpace(operationId))
            throw new ArgumentException("A synchronization operation ID is required.", nameof(operationId));
        if (!Enum.IsDefined(kind))
            throw new ArgumentOutOfRangeException(nameof(kind));
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("An installation ID is required.", nameof(installationId));
        // Zero is allowed, though endpoint requests start at 1, because a deletion has no sequence
        // number and is reported with 0.
        ArgumentOutOfRangeException.ThrowIfNegative(clientSequence);
        // A null revision makes the comparison false and passes as "not known"; 0 passes too, and
        // -1 throws.
        if (serverRevision < 0)
            throw new ArgumentOutOfRangeException(nameof(serverRevision));
        OperationId = operationId.Trim();
        Kind = kind;
        InstallationId = installationId.Trim();
        ClientSequence = clientSequence;
        ServerRevision = serverRevision;
        // Blank becomes null, so a reader has one case of "no status" to test.
        ServerStatus = string.IsNullOrWhiteSpace(serverStatus) ? null : serverStatus.Trim();
    }

    public string OperationId { get; }

    public PushSyncOperationKind Kind { get; }

    public string InstallationId { get; }

    public long ClientSequence { get; }

    public long? ServerRevision { get; }

    public string? ServerStatus { get; }
}

/// <summary>How far an operation had come when its call was answered.</summary>
public sealed class PushSyncSubmission
{
    public PushSyncSubmission(PushSyncSubmissionDisposition disposition, PushSyncOperationResult result)
    {
        // Stops numbers cast to the enum, such as 3; the factory methods below go through this
        // constructor too, so they also refuse a null result.
        if (!Enum.IsDefined(disposition))
            throw new ArgumentOutOfRangeException(nameof(disposition));
        ArgumentNullException.ThrowIfNull(result);
        Disposition = disposition;
        Result = result;
    }

    public PushSyncSubmissionDisposition Disposition { get; }

    public PushSyncOperationResult Result { get; }

    public static PushSyncSubmission Committed(PushSyncOperationResult result) => new(PushSyncSubmissionDisposition.Committed, result);

    public static PushSyncSubmission DurablyQueued(PushSyncOperationResult result) => new(PushSyncSubmissionDisposition.DurablyQueued, result);

    public static PushSyncSubmission LocalOnly(PushSyncOperationResult result) => new(PushSyncSubmissionDisposition.LocalOnly, result);
}

public sealed class PushSyncFailure
{
    /// <param name="errorCode">Short, in lower case, and safe to log.</param>
    public PushSyncFailure(PushSyncFailureKind kind, string errorCode, string? message, DateTimeOffset? retryAt = null)
    {
        if (!Enum.IsDefined(kind))
            throw new ArgumentOutOfRangeException(nameof(kind));
        if (string.IsNullOrWhiteSpace(errorCode))
            throw new ArgumentException("A synchronization error code is required.", nameof(errorCode));
        Kind = kind;
        ErrorCode = errorCode.Trim();
        // Never blank, because PushSyncException uses it as its own message.
        Message = string.IsNullOrWhiteSpace(message) ? "Push endpoint synchronization failed." : message.Trim();
        RetryAt = retryAt;
    }

    public PushSyncFailureKind Kind { get; }

    public string ErrorCode { get; }

    public string Message { get; }

    /// <summary>
    /// Independent of Kind: the constructor takes a time with any kind, and IsTransient doesn't
    /// look at it.
    /// </summary>
    public DateTimeOffset? RetryAt { get; }

    /// <summary>The same call may work later.</summary>
    public bool IsTransient => Kind == PushSyncFailureKind.Transient;
}

/// <summary>
/// The null check sits in the argument to the base constructor because failure.Message is read
/// there, before any body could run; without it a null failure would end in a
/// NullReferenceException.
/// </summary>
public sealed class PushSyncException(PushSyncFailure failure, Exception? innerException = null)
    : Exception((failure ?? throw new ArgumentNullException(nameof(failure))).Message, innerException)
{
    public PushSyncFailure Failure { get; } = failure;
}
