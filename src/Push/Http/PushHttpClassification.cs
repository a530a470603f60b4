/*
 * Carries the verdict on one HTTP attempt: done, try again at a given time, or failed for good.
 * The constructor is private, so a verdict comes from Success, Retry or Permanent, and these
 * decide which values can occur together. A short code goes with each of them, and the server's
 * revision and status where the caller passes them on.
 */
using System.Globalization;

namespace Tamberly.Beaconry.ServerClient;

public enum PushHttpClassificationKind
{
    Succeeded = 0,
    RetryAt = 1,
    PermanentFailure = 2,
}

public enum PushHttpFailureCategory
{
    None = 0,
    Authentication = 1,
    Configuration = 2,
    Conflict = 3,
    InstallationDeleted = 4,
    Request = 5,
    Protocol = 6,
    Transport = 7,
    RetryLimit = 8,
}

/// <summary>What an attempt has come to.</summary>
public sealed class PushHttpClassification
{
    private PushHttpClassification(
        PushHttpClassificationKind kind, PushHttpFailureCategory category, string safeCode, int? status, DateTimeOffset? retryAt,
        long? serverRevision, string? serverStatus)
    {
        Kind = kind;
        FailureCategory = category;
        SafeCode = safeCode;
        HttpStatusCode = status;
        RetryAt = retryAt;
        ServerRevision = serverRevision;
        ServerStatus = serverStatus;
    }

    public PushHttpClassificationKind Kind { get; }

    public PushHttpFailureCategory FailureCategory { get; }

    /// <summary>Short, in lower case, "ok" for a success.</summary>
    public string SafeCode { get; }

    public int? HttpStatusCode { get; }

    /// <summary>
    /// Set by Retry alone; null for a success and for a permanent failure.
    /// </summary>
    public DateTimeOffset? RetryAt { get; }

    /// <summary>
    /// Null when the caller passed none, and for each retry.
    /// </summary>
    public long? ServerRevision { get; }

    public string? ServerStatus { get; }

    /// <summary>
    /// Such a failure is permanent for the credential that was used, so a renewed one can still
    /// change the outcome. A 403 is put under Configuration and gives false.
    /// </summary>
    public bool AllowsAuthenticationRefresh => FailureCategory == PushHttpFailureCategory.Authentication;

    public static PushHttpClassification Success(int? status, long? revision = null, string? serverStatus = null) =>
        new(PushHttpClassificationKind.Succeeded, PushHttpFailureCategory.None, "ok", status, null, revision, serverStatus);

    /// <summary>
    /// The category stays None, since a retry isn't a failure yet.
    /// </summary>
    public static PushHttpClassification Retry(string safeCode, int? status, DateTimeOffset retryAt) =>
        new(PushHttpClassificationKind.RetryAt, PushHttpFailureCategory.None, safeCode, status, retryAt, null, null);

    public static PushHttpClassification Permanent(
        PushHttpFailureCategory category, string safeCode, int? status, long? revision = null, string? serverStatus = null) =>
        new(PushHttpClassificationKind.PermanentFailure, category, safeCode, status, null, revision, serverStatus);

    /// <summary>
    /// Leaves out the retry time and what the server said of its revision and status.
    /// </summary>
    public override string ToString() =>
        $"{Kind}; category={FailureCategory}; code={SafeCode}; httpStatus={HttpStatusCode?.ToString(CultureInfo.InvariantCulture) ?? "none"}";
}
