namespace Tamberly.Beaconry.ServerClient;

/// <summary>Who this installation is to the push server.</summary>
public sealed class PushInstallationIdentity(string projectId, string appId, string installationId)
{
    public string ProjectId { get; } = projectId;

    public string AppId { get; } = appId;

    public string InstallationId { get; } = installationId;

    public override string ToString() => "Push installation identity";
}

/// <summary>The enrollment as the runtime needs to know it.</summary>
/// <param name="identity">Null: not enrolled.</param>
public sealed class PushInstallationEnrollmentState(PushInstallationIdentity? identity, bool isDeleted, long clientSequence, long revision)
{
    public PushInstallationIdentity? Identity { get; } = identity;

    public bool IsDeleted { get; } = isDeleted;

    public long ClientSequence { get; } = clientSequence;

    public long Revision { get; } = revision;

    public override string ToString() => "Push installation enrollment state";
}

/// <summary>An identity that was given up. With its credential it can still be deleted at the server.</summary>
public sealed class PushRetiredInstallationCredential(string projectId, string installationId, string credential)
{
    public string ProjectId { get; } = projectId;

    public string InstallationId { get; } = installationId;

    /// <summary>Secret.</summary>
    public string Credential { get; } = credential;

    public override string ToString() => "Retired push installation credential <redacted>";
}

/// <summary>The enrollment as it is stored.</summary>
public sealed class PushInstallationEnrollmentSnapshot(
    string serverBaseUrl, string appId, string? credential, string? projectId, string? installationId, long clientSequence, long revision,
    IEnumerable<PushRetiredInstallationCredential>? retiredInstallations = null, bool isDeleted = false)
{
    public string ServerBaseUrl { get; } = serverBaseUrl;

    public string AppId { get; } = appId;

    /// <summary>Secret. There before the ids: it is stored first and then registered.</summary>
    public string? Credential { get; } = credential;

    public string? ProjectId { get; } = projectId;

    public string? InstallationId { get; } = installationId;

    /// <summary>The last number handed out for this identity.</summary>
    public long ClientSequence { get; } = clientSequence;

    /// <summary>One more with each save.</summary>
    public long Revision { get; } = revision;

    public bool IsDeleted { get; } = isDeleted;

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<PushRetiredInstallationCredential> RetiredInstallations { get; } =
        (retiredInstallations ?? []).ToList().AsReadOnly();

    public override string ToString() => "Push installation enrollment snapshot <redacted>";
}

/// <param name="safeCode">Begins "enrollment_" and tells nothing secret.</param>
public sealed class PushInstallationEnrollmentException(string safeCode, int? httpStatusCode = null)
    : Exception("Push installation enrollment failed: " + safeCode)
{
    public string SafeCode { get; } = safeCode;

    public int? HttpStatusCode { get; } = httpStatusCode;
}
