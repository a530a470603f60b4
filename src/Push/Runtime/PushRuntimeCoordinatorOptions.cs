using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>What the runtime needs of its host. All functions are called on the main thread.</summary>
/// <param name="outboxProtectorFactory">Called once for each installation.</param>
/// <param name="backendFactory">Its backend must hold the protector that it is given.</param>
/// <param name="waitForProviderReadyAsync">False: the provider can't start yet.</param>
public sealed class PushRuntimeCoordinatorOptions(
    PushBuildProfile profile,
    PushInstallationEnrollment enrollment,
    Func<CancellationToken, Task<IPushOutboxProtector>> outboxProtectorFactory,
    Func<PushInstallationIdentity, IPushOutboxProtector, PushRuntimeBackend> backendFactory,
    Func<PushProviderId, IPushTransportFactory> resolveFactory,
    Func<PushInstallationIdentity, IDurablePushEventInbox> inboxFactory,
    SynchronizationContext mainThreadContext,
    IPushRuntimePermissionService? permissions = null,
    Func<PushProviderId, CancellationToken, Task<bool>>? waitForProviderReadyAsync = null)
{
    public PushBuildProfile Profile { get; } = profile ?? throw new ArgumentNullException(nameof(profile));

    public PushInstallationEnrollment Enrollment { get; } = enrollment ?? throw new ArgumentNullException(nameof(enrollment));

    public Func<CancellationToken, Task<IPushOutboxProtector>> OutboxProtectorFactory { get; } =
        outboxProtectorFactory ?? throw new ArgumentNullException(nameof(outboxProtectorFactory));

    public Func<PushInstallationIdentity, IPushOutboxProtector, PushRuntimeBackend> BackendFactory { get; } =
        backendFactory ?? throw new ArgumentNullException(nameof(backendFactory));

    public Func<PushProviderId, IPushTransportFactory> ResolveFactory { get; } =
        resolveFactory ?? throw new ArgumentNullException(nameof(resolveFactory));

    public Func<PushInstallationIdentity, IDurablePushEventInbox> InboxFactory { get; } =
        inboxFactory ?? throw new ArgumentNullException(nameof(inboxFactory));

    public SynchronizationContext MainThreadContext { get; } =
        mainThreadContext ?? throw new ArgumentNullException(nameof(mainThreadContext));

    public IPushRuntimePermissionService? Permissions { get; } = permissions;

    public Func<PushProviderId, CancellationToken, Task<bool>>? WaitForProviderReadyAsync { get; } = waitForProviderReadyAsync;

    public TimeSpan PollInterval { get; set; } = TimeSpan.FromSeconds(5);

    /// <summary>Doubles with each failure.</summary>
    public TimeSpan InitialRetryDelay { get; set; } = TimeSpan.FromSeconds(1);

    public TimeSpan MaximumRetryDelay { get; set; } = TimeSpan.FromMinutes(1);

    /// <summary>For one start of the provider.</summary>
    public TimeSpan RegistrationTimeout { get; set; } = TimeSpan.FromSeconds(45);

    /// <summary>The provider starts only when the user has said yes or no to notifications.</summary>
    public bool RequireDeterminedPresentationAuthorizationBeforeEnrollment { get; set; }

    /// <summary>The enrollment ends with the runtime.</summary>
    public bool OwnsEnrollment { get; set; }
}

/// <summary>What the host wants of the runtime now. What hasn't changed is handed over as the same object again.</summary>
/// <param name="preferencesLoaded">Before that nothing is known of the player's wishes.</param>
/// <param name="metadata">Null: nothing to tell.</param>
public sealed class PushRuntimeDesiredState(
    bool preferencesLoaded, bool notificationsEnabled, bool registrationConsentGranted, PushClientDesiredState? clientDesiredState,
    PushClientMetadata? metadata)
{
    public bool PreferencesLoaded { get; } = preferencesLoaded;

    public bool NotificationsEnabled { get; } = notificationsEnabled;

    public bool RegistrationConsentGranted { get; } = registrationConsentGranted;

    public PushClientDesiredState ClientDesiredState { get; } = clientDesiredState ?? PushClientDesiredState.Unspecified;

    public PushClientMetadata? Metadata { get; } = metadata;
}

public static class PushRegistrationRecovery
{
    /// <summary>The provider has started well and lost its registration since: only a new start helps.</summary>
    public static bool ShouldRetry(PushClientSnapshot? snapshot) => snapshot is
    {
        Initialization: PushInitializationState.Ready, TransportRegistration: PushTransportRegistrationState.Invalid,
    };
}
