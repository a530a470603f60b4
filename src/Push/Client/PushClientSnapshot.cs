/*
 * Describes the push client, its transport and the notification permission as values taken at one
 * moment. The snapshot classes are filled by their constructors and have no setters, so a change
 * is told by making a new one. PushRegistration does have setters, and a snapshot keeps the
 * reference it is given, so a later change to a registration shows through. Missing parts are
 * filled in on construction: null subscriptions become an empty map, a null authorization becomes
 * NotDetermined.
 */
using System.Collections.ObjectModel;

namespace Tamberly.Beaconry.Core;

public enum PushInitializationState
{
    /// <summary>
    /// Has to stay zero, because PushClientSnapshot.Initial takes its states from default. The same
    /// goes for the zero members of the enums below that it uses.
    /// </summary>
    NotStarted = 0,
    Initializing = 1,
    Ready = 2,
    Unsupported = 3,
    Failed = 4,
}

public enum PushTransportRegistrationState
{
    /// <summary>
    /// An unsupported transport reports this value too; only its authorization, Unavailable, tells
    /// it from one that hasn't registered yet.
    /// </summary>
    Missing = 0,
    Registering = 1,
    Available = 2,
    Invalid = 3,
}

/// <summary>Whether the device lets this program show notifications. Stored by value.</summary>
public enum PushPresentationAuthorizationState
{
    NotDetermined = 0,
    Authorized = 1,
    Provisional = 2,
    Ephemeral = 3,
    Denied = 4,
    /// <summary>
    /// Stands for "not specified" in PushClientDesiredState, which refuses it for an authorization
    /// that is specified.
    /// </summary>
    Unavailable = 5,
    Other = 6,
}

public enum PushEndpointActivationState
{
    Unknown = 0,
    Active = 1,
    Inactive = 2,
    Invalid = 3,
    ServerDisabled = 4,
}

/// <summary>How the push server's copy of this device stands to ours.</summary>
public enum PushBackendSyncState
{
    Clean = 0,
    Dirty = 1,
    Syncing = 2,
    RetryPending = 3,
    Failed = 4,
}

/// <summary>Stored by value.</summary>
public enum PushSubscriptionState
{
    /// <summary>
    /// Written as a number and checked when it is read back, so a number that is taken away makes
    /// older records unreadable.
    /// </summary>
    OptedIn = 0,
    OptedOut = 1,
}

/// <summary>Stored by value.</summary>
[Flags]
public enum PushAuthorizationFeatures
{
    /// <summary>
    /// Powers of two, so that they can be combined: Alert, Sound and Badge give 1 + 2 + 4 = 7. A
    /// further flag is refused by PushClientDesiredState until its mask of 15 grows too.
    /// </summary>
    None = 0,
    Alert = 1,
    Sound = 2,
    Badge = 4,
    Provisional = 8,
}

/// <summary>The push client at one moment.</summary>
public sealed class PushClientSnapshot(
    PushInitializationState initialization,
    PushTransportRegistrationState transportRegistration,
    PushPresentationAuthorizationState presentationAuthorization,
    PushEndpointActivationState endpointActivation,
    PushBackendSyncState backendSync,
    IReadOnlyDictionary<string, PushSubscriptionState>? subscriptions,
    PushProviderId providerId,
    PushRegistration? registration,
    string? lastError)
{
    public static PushClientSnapshot Initial => new(default, default, default, default, default, null, default, null, null);

    public PushInitializationState Initialization { get; } = initialization;

    public PushTransportRegistrationState TransportRegistration { get; } = transportRegistration;

    public PushPresentationAuthorizationState PresentationAuthorization { get; } = presentationAuthorization;

    public PushEndpointActivationState EndpointActivation { get; } = endpointActivation;

    public PushBackendSyncState BackendSync { get; } = backendSync;

    /// <summary>
    /// Copied before it is wrapped, so that later changes to the caller's map don't reach the
    /// snapshot. Keys are compared ordinally, whatever comparer the source had.
    /// </summary>
    public IReadOnlyDictionary<string, PushSubscriptionState> Subscriptions { get; } =
        new ReadOnlyDictionary<string, PushSubscriptionState>(
            new Dictionary<string, PushSubscriptionState>(subscriptions ?? ReadOnlyDictionary<string, PushSubscriptionState>.Empty, StringComparer.Ordinal));

    public PushProviderId ProviderId { get; } = providerId;

    public PushRegistration? Registration { get; } = registration;

    public string? LastError { get; } = lastError;
}

/// <summary>A provider's registration of this device.</summary>
public sealed class PushRegistration
{
    public PushProviderId ProviderId { get; set; }

    /// <summary>The provider's token.</summary>
    public string? RegistrationId { get; set; }

    public string? RegistrationIdKind { get; set; }

    public string? ProviderEnvironment { get; set; }

    public DateTimeOffset ObservedAt { get; set; }
}

/// <summary>A transport at one moment.</summary>
public sealed class PushTransportSnapshot(
    PushTransportRegistrationState registrationState, PushAuthorizationSnapshot? authorization, PushRegistration? registration, string? lastError)
{
    public static PushTransportSnapshot Initial => new(PushTransportRegistrationState.Missing, null, null, null);

    public PushTransportRegistrationState RegistrationState { get; } = registrationState;

    public PushAuthorizationSnapshot Authorization { get; } = authorization ?? PushAuthorizationSnapshot.NotDetermined;

    public PushRegistration? Registration { get; } = registration;

    public string? LastError { get; } = lastError;

    /// <summary>
    /// The reason ends up in LastError, and a null one is let through.
    /// </summary>
    public static PushTransportSnapshot Unsupported(string? reason) =>
        new(PushTransportRegistrationState.Missing, PushAuthorizationSnapshot.Unavailable, null, reason);
}

/// <summary>The notification permission at one moment.</summary>
/// <param name="observedAt">The smallest value: it was never observed.</param>
public sealed class PushAuthorizationSnapshot(
    PushPresentationAuthorizationState state, PushAuthorizationFeatures grantedFeatures, DateTimeOffset observedAt)
{
    /// <summary>
    /// The default time is the smallest value and marks a permission that was not observed.
    /// </summary>
    public static PushAuthorizationSnapshot NotDetermined => new(PushPresentationAuthorizationState.NotDetermined, default, default);

    public static PushAuthorizationSnapshot Unavailable => new(PushPresentationAuthorizationState.Unavailable, default, default);

    public PushPresentationAuthorizationState State { get; } = state;

    public PushAuthorizationFeatures GrantedFeatures { get; } = grantedFeatures;

    public DateTimeOffset ObservedAt { get; } = observedAt;
}
