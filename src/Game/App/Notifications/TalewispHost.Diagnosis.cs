using Tamberly.Beaconry.ServerClient;

namespace Quorvel.Beaconry;

/// <summary>What the log may hear of push: only words from these lists, so that nothing private is among them.</summary>
public sealed partial class TalewispHost
{
    private const double DiagnosticIntervalSeconds = 30;
    private const string Unknown = "Unknown";

    private static readonly HashSet<string> Statuses =
    [
        "NotStarted", "WaitingForPreferences", "DisabledByLocalPreference", "WaitingForRegistrationConsent", "WaitingForProviderReadiness",
        "WaitingForUserPermission", "Ready", "Background", "RetryPending", "RegistrationRetryPending", "MetadataRetryPending",
        "DeletionRetryPending", "Tombstoned", "ConfigurationOrVaultUnavailable", "Stopped",
    ];

    private static readonly HashSet<string> FailedStatuses =
    [
        "ConfigurationOrVaultUnavailable", "MetadataRetryPending", "RegistrationRetryPending", "DeletionRetryPending", "RetryPending", Unknown,
    ];

    private static readonly HashSet<string> Phases =
    [
        "NotStarted", "Resources", "MetadataCapture", "PermissionService", "NativeVault", "EnrollmentStore", "ProviderConfiguration",
        "RuntimeStartup", "Idle", "Preferences", "Enrollment", "EnrollmentRefresh", "BackendReadiness", "ProviderReadiness", "ProviderCreation",
        "Registration", "PermissionObservation", "PermissionRequest", "MetadataPersistence", "BusinessPersistence", "EventDelivery", "Deletion",
        "ProviderStopping", "Stopping", "Stopped",
    ];

    private static readonly HashSet<string> MetadataSyncStates = ["NotQueued", "Queued", "Succeeded", "Failed", "Stopped"];

    private static readonly HashSet<string> MetadataFailureKinds =
        ["None", "Transient", "Permanent", "Authentication", "Configuration", "Conflict", "InvalidRequest"];

    private string initializationPhase = "NotStarted";
    private string? lastDiagnosticSummary;
    private double nextDiagnosticSampleAt;
    private double nextDiagnosticLogAt;

    public static string Status { get; private set; } = "NotStarted";

    private string VaultStage => vault is null ? nameof(PushSecureVaultFailureStage.Unknown)
        : Enum.IsDefined(vault.LastFailureStage) ? vault.LastFailureStage.ToString()
        : Unknown;

    private static string Sanitize(HashSet<string> known, string value) => known.Contains(value) ? value : Unknown;

    private void BeginDiagnosis()
    {
        Status = "NotStarted";
        nextDiagnosticSampleAt = Time.RealNow + DiagnosticIntervalSeconds;
    }

    private void TellFailedStart()
    {
        Status = "ConfigurationOrVaultUnavailable";
        LogUtil.Warning(
            $"[Talewisp] Initialization unavailable; phase={Sanitize(Phases, initializationPhase)}; vault={VaultStage}");
        nextDiagnosticLogAt = Time.RealNow + DiagnosticIntervalSeconds;
    }

    private void OnStatus(string status)
    {
        if (stopping)
            return;
        Status = Sanitize(Statuses, status);
        LogDiagnosticSummary(repeatFailure: false);
    }

    protected override void OnUpdate()
    {
        if (stopping || Time.RealNow < nextDiagnosticSampleAt)
            return;
        nextDiagnosticSampleAt = Time.RealNow + DiagnosticIntervalSeconds;
        Status = Sanitize(Statuses, runtime?.Status ?? Status);
        LogDiagnosticSummary(repeatFailure: true);
    }

    private void LogDiagnosticSummary(bool repeatFailure)
    {
        var sync = Sanitize(MetadataSyncStates, runtime?.MetadataSyncState ?? Unknown);
        var isFailure = FailedStatuses.Contains(Status) || sync == "Failed"
            || (vault is not null && vault.LastFailureStage != PushSecureVaultFailureStage.None);
        if (!isFailure && !RuntimeIndicator.EnableIndicator)
            return;
        var summary = $"[Talewisp] state={Status}; phase={Sanitize(Phases, runtime?.DiagnosticPhase ?? initializationPhase)}; vault={VaultStage}; "
            + $"prefsLoaded={Text(TalewispIntegration.PreferencesLoaded)}; enabled={Text(TalewispIntegration.NotificationsEnabled)}; "
            + $"hasIdentity={Text(runtime?.Identity is not null)}; permissionPending={Text(runtime?.IsPermissionRequestPending == true)}; "
            + $"metadataSync={sync}; metadataFailure={Sanitize(MetadataFailureKinds, runtime?.MetadataFailureKind ?? Unknown)}";
        if ((summary == lastDiagnosticSummary && !(isFailure && repeatFailure)) || Time.RealNow < nextDiagnosticLogAt)
            return;
        lastDiagnosticSummary = summary;
        nextDiagnosticLogAt = Time.RealNow + DiagnosticIntervalSeconds;
        if (isFailure)
            LogUtil.Warning(summary);
        else
            LogUtil.Information(summary);

        static string Text(bool value) => value ? "true" : "false";
    }
}
