/*
 * Holds what is asked of the push server in objects that check their input in the constructor and
 * have no setters. PushInstallationRequest copies the installation and build data,
 * PushEndpointRequest adds the registration and sequence number, and the sealed classes below them
 * add and check the rest. Base constructors run first, so a blank installation id is reported
 * before a fault in the other arguments. PushEventReportRequest stands outside that hierarchy: it
 * takes its app id and server URL as plain arguments and demands them, while the other requests
 * take them from the profile, where they may be null.
 */
using System.Collections.ObjectModel;

namespace Tamberly.Beaconry.Core;

/// <summary>For which installation of which build the push server is asked.</summary>
public abstract class PushInstallationRequest
{
    /// <summary>
    /// Private protected keeps derivation inside this assembly. The message is a parameter because
    /// the derived requests word the missing id differently.
    /// </summary>
    private protected PushInstallationRequest(string installationId, PushBuildProfile buildProfile, string missingIdMessage)
    {
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException(missingIdMessage, nameof(installationId));
        ArgumentNullException.ThrowIfNull(buildProfile);
        InstallationId = installationId.Trim();
        // The values are copied because PushBuildProfile has setters: a later change to the
        // profile doesn't reach a request that already exists. Nothing is checked here, so a
        // profile with a blank AppId, which it holds as null, gives a request with a null AppId.
        ProfileId = buildProfile.ProfileId;
        AppId = buildProfile.AppId;
        AppVariantId = buildProfile.AppVariantId;
        BuildTarget = buildProfile.BuildTarget;
        Distribution = buildProfile.Distribution;
        PushRequired = buildProfile.PushRequired;
        BackendBaseUrl = buildProfile.BackendBaseUrl;
    }

    public string InstallationId { get; }

    public string? ProfileId { get; }

    public string? AppId { get; }

    public string? AppVariantId { get; }

    public string? BuildTarget { get; }

    public string? Distribution { get; }

    public bool PushRequired { get; }

    public string? BackendBaseUrl { get; }
}

/// <summary>Tells the push server of the provider's registration.</summary>
public abstract class PushEndpointRequest : PushInstallationRequest
{
    /// <summary>
    /// Accepts a null registration and any sequence number; the derived constructors decide what
    /// they allow, and they run only after this one.
    /// </summary>
    private protected PushEndpointRequest(
        string installationId, PushBuildProfile buildProfile, string missingIdMessage, PushRegistration? registration, long clientSequence,
        DateTimeOffset observedAt)
        : base(installationId, buildProfile, missingIdMessage)
    {
        ProviderEnvironment = registration?.ProviderEnvironment;
        RegistrationIdKind = registration?.RegistrationIdKind;
        RegistrationId = registration?.RegistrationId;
        // Without a registration this is the default time, year 1, and the three texts above are
        // null; test RegistrationId before trusting the time.
        RegistrationObservedAt = registration?.ObservedAt ?? default;
        ClientSequence = clientSequence;
        ObservedAt = observedAt;
    }

    public string? ProviderEnvironment { get; }

    public string? RegistrationIdKind { get; }

    public string? RegistrationId { get; }

    public DateTimeOffset RegistrationObservedAt { get; }

    /// <summary>From 1. A report with a smaller number than the server's newest is stale.</summary>
    public long ClientSequence { get; }

    public DateTimeOffset ObservedAt { get; }
}

/// <summary>The device as the push server should know it: its registration and what is wanted for it.</summary>
public sealed class PushEndpointSyncRequest : PushEndpointRequest
{
    public PushEndpointSyncRequest(
        string installationId,
        PushBuildProfile buildProfile,
        PushRegistration registration,
        IReadOnlyDictionary<string, string>? tags,
        IReadOnlyDictionary<string, PushSubscriptionState>? subscriptions,
        long clientSequence,
        DateTimeOffset observedAt,
        long desiredStateRevision,
        bool tagsSpecified,
        bool subscriptionsSpecified,
        bool presentationAuthorizationSpecified,
        PushPresentationAuthorizationState presentationAuthorizationState,
        PushAuthorizationFeatures presentationAuthorizationFeatures,
        DateTimeOffset presentationAuthorizationObservedAt)
        : base(installationId, buildProfile, "An installation ID is required.", registration, clientSequence, observedAt)
    {
        // The base constructor has already read the registration with null-conditional access, so
        // a null one gets as far as this check and is reported by its parameter name.
        ArgumentNullException.ThrowIfNull(registration);
        if (registration.ProviderId.IsEmpty)
            throw new ArgumentException("A registration provider ID is required.", nameof(registration));
        if (string.IsNullOrWhiteSpace(registration.RegistrationId))
            throw new ArgumentException("A registration ID is required.", nameof(registration));
        if (string.IsNullOrWhiteSpace(registration.RegistrationIdKind))
            throw new ArgumentException("A registration ID kind is required.", nameof(registration));
        // Sequence numbers begin at 1, whereas the desired state revision below may also be 0.
        ArgumentOutOfRangeException.ThrowIfLessThan(clientSequence, 1);
        ArgumentOutOfRangeException.ThrowIfNegative(desiredStateRevision);
        PushClientDesiredState.RequireAuthorization(
            presentationAuthorizationSpecified, presentationAuthorizationState, presentationAuthorizationFeatures,
            presentationAuthorizationObservedAt);
        // The flag outweighs the argument: tags of one entry with tagsSpecified false end as an
        // empty dictionary. Null tags with tagsSpecified true are empty too, so only TagsSpecified
        // tells "no tags wanted" from "nothing said about tags". Subscriptions follow the same
        // rule.
        Tags = Copy(tagsSpecified ? tags : null);
        Subscriptions = Copy(subscriptionsSpecified ? subscriptions : null);
        DesiredStateRevision = desiredStateRevision;
        TagsSpecified = tagsSpecified;
        SubscriptionsSpecified = subscriptionsSpecified;
        PresentationAuthorizationSpecified = presentationAuthorizationSpecified;
        // Set before the early return, so that a request without authorization data says
        // Unavailable whatever state was passed in. Its features and observation time then keep
        // their default values.
        PresentationAuthorizationState = PushPresentationAuthorizationState.Unavailable;
        if (!presentationAuthorizationSpecified)
            return;
        PresentationAuthorizationState = presentationAuthorizationState;
        PresentationAuthorizationFeatures = presentationAuthorizationFeatures;
        PresentationAuthorizationObservedAt = presentationAuthorizationObservedAt;
    }

    public IReadOnlyDictionary<string, string> Tags { get; }

    public IReadOnlyDictionary<string, PushSubscriptionState> Subscriptions { get; }

    public long DesiredStateRevision { get; }

    public bool TagsSpecified { get; }

    public bool SubscriptionsSpecified { get; }

    public bool PresentationAuthorizationSpecified { get; }

    public PushPresentationAuthorizationState PresentationAuthorizationState { get; }

    public PushAuthorizationFeatures PresentationAuthorizationFeatures { get; }

    public DateTimeOffset PresentationAuthorizationObservedAt { get; }

    /// <summary>
    /// Gives the request a dictionary of its own, so the caller may go on changing the source. Null
    /// becomes empty, and readers need no null check. Keys are compared ordinally, whatever
    /// comparer the source used: "News" and "news" are two entries. Should a source yield an equal
    /// key twice, the later value wins.
    /// </summary>
    private static ReadOnlyDictionary<string, T> Copy<T>(IReadOnlyDictionary<string, T>? source)
    {
        var copy = new Dictionary<string, T>(StringComparer.Ordinal);
        if (source is not null)
            foreach (var (key, value) in source)
                copy[key] = value;
        return new ReadOnlyDictionary<string, T>(copy);
    }
}

/// <summary>The device is to get no more pushes. The installation stays.</summary>
public sealed class PushEndpointDeactivationRequest : PushEndpointRequest
{
    /// <summary>
    /// The registration may be null here, unlike in PushEndpointSyncRequest, so a device can be
    /// deactivated when no registration is known.
    /// </summary>
    public PushEndpointDeactivationRequest(
        string installationId, PushBuildProfile buildProfile, PushRegistration? registration, string reason, long clientSequence,
        DateTimeOffset observedAt)
        : base(installationId, buildProfile, "Installation ID cannot be empty.", registration, clientSequence, observedAt)
    {
        if (string.IsNullOrWhiteSpace(reason))
            throw new ArgumentException("Deactivation reason cannot be empty.", nameof(reason));
        // Repeated here because the base constructor stores the number unchecked.
        ArgumentOutOfRangeException.ThrowIfLessThan(clientSequence, 1);
        Reason = reason.Trim();
    }

    public string Reason { get; }
}

/// <summary>The push server is to forget the installation.</summary>
public sealed class PushInstallationDeletionRequest : PushInstallationRequest
{
    /// <summary>
    /// Carries no client sequence; NoOpPushEndpointSync reports 0 for a deletion.
    /// </summary>
    public PushInstallationDeletionRequest(string installationId, PushBuildProfile buildProfile, DateTimeOffset requestedAt)
        : base(installationId, buildProfile, "An installation ID is required.")
    {
        // Refuses a time that was never set, which would otherwise pass as a date in year 1.
        ArgumentOutOfRangeException.ThrowIfEqual(requestedAt, default);
        RequestedAt = requestedAt;
    }

    public DateTimeOffset RequestedAt { get; }
}

public enum PushEventReportKind
{
    Received = 0,
    Opened = 1,
}

/// <summary>A notification was received or opened.</summary>
public sealed class PushEventReportRequest
{
    public PushEventReportRequest(
        string eventId, PushEventReportKind kind, string? appId, string? installationId, string? backendBaseUrl, string? deliveryId,
        DateTimeOffset occurredAt, IReadOnlyDictionary<string, string>? data)
    {
        // The length is taken before trimming: 510 characters with three spaces around them count
        // as 513 and are refused. The delivery id is measured the same way.
        if (string.IsNullOrWhiteSpace(eventId) || eventId.Length > 512)
            throw new ArgumentException("An event id is required and must be at most 512 characters.", nameof(eventId));
        // An enum variable can hold any number by a cast; a kind of 2, for example, is stopped
        // here.
        if (!Enum.IsDefined(kind))
            throw new ArgumentOutOfRangeException(nameof(kind));
        if (string.IsNullOrWhiteSpace(appId))
            throw new ArgumentException("An app id is required.", nameof(appId));
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("An installation id is required.", nameof(installationId));
        if (string.IsNullOrWhiteSpace(backendBaseUrl))
            throw new ArgumentException("A backend base URL is required when event reporting is enabled.", nameof(backendBaseUrl));
        if (string.IsNullOrWhiteSpace(deliveryId) || deliveryId.Length > 512)
            throw new ArgumentException("A delivery id is required and must be at most 512 characters.", nameof(deliveryId));
        ArgumentOutOfRangeException.ThrowIfEqual(occurredAt, default);
        EventId = eventId.Trim();
        Kind = kind;
        AppId = appId.Trim();
        InstallationId = installationId.Trim();
        BackendBaseUrl = backendBaseUrl.Trim();
        DeliveryId = deliveryId.Trim();
        OccurredAt = occurredAt;
        // Runs last and may still throw; the exception then names "source", the parameter of Copy,
        // and not "data".
        Data = Copy(data);
    }

    public string EventId { get; }

    public PushEventReportKind Kind { get; }

    public string AppId { get; }

    public string InstallationId { get; }

    public string BackendBaseUrl { get; }

    public string DeliveryId { get; }

    public DateTimeOffset OccurredAt { get; }

    public IReadOnlyDictionary<string, string> Data { get; }

    /// <summary>
    /// Unlike the Copy of PushEndpointSyncRequest, this one limits what it takes. At the limits a
    /// report holds 1024 × (4096 + 65,536) = 71,303,168 characters of data.
    /// </summary>
    private static ReadOnlyDictionary<string, string> Copy(IReadOnlyDictionary<string, string>? source)
    {
        var copy = new Dictionary<string, string>(StringComparer.Ordinal);
        // For a null source the comparison is false, so null goes on to become an empty
        // dictionary. 1024 entries pass, 1025 throw before anything is copied.
        if (source?.Count > 1024)
            throw new ArgumentException("Event report data cannot contain more than 1024 entries.", nameof(source));
        foreach (var (key, value) in source ?? ReadOnlyDictionary<string, string>.Empty)
        {
            // Keys and values are checked but not trimmed, so they are kept exactly as given. An
            // empty value is allowed, a blank key is not.
            if (string.IsNullOrWhiteSpace(key) || key.Length > 4096)
                throw new ArgumentException("Event report data keys must be non-empty and at most 4096 characters.", nameof(source));
            if (value is null || value.Length > 65_536)
                throw new ArgumentException("Event report data values must be non-null and at most 65536 characters.", nameof(source));
            // Add throws on a key that is already there, so a source that yields equal keys twice
            // fails instead of losing a value.
            copy.Add(key, value);
        }
        return new ReadOnlyDictionary<string, string>(copy);
    }
}
