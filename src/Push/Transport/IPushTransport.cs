namespace Tamberly.Beaconry.Core;

[Flags]
public enum PushTransportCapabilities
{
    None = 0,
    Registration = 1,
    PresentationAuthorization = 2,
    DeleteProviderRegistration = 4,
    NotificationReceived = 8,
    NotificationOpened = 16,
    BackgroundData = 32,
}

/// <summary>What becomes of an event that a transport offered.</summary>
public enum PushTransportEventDisposition
{
    /// <summary>Stored: the transport may forget it.</summary>
    Accepted = 0,

    /// <summary>The transport keeps it and offers it again.</summary>
    RetryLater = 1,

    Discarded = 2,
}

/// <summary>Makes the transports of one provider.</summary>
public interface IPushTransportFactory
{
    PushProviderId Id { get; }

    IPushTransport Create();
}

/// <summary>Takes what a transport was told by its provider, one event at a time.</summary>
public interface IPushNotificationEventSink
{
    Task<PushTransportEventDisposition> AcceptReceivedAsync(PushNotificationReceived notification, CancellationToken cancellationToken);

    Task<PushTransportEventDisposition> AcceptOpenedAsync(PushNotificationOpened notification, CancellationToken cancellationToken);
}

public interface IPushNotificationEventSource
{
    /// <param name="sink">Null: nobody takes events any more.</param>
    void SetNotificationEventSink(IPushNotificationEventSink? sink);

    /// <summary>Forgets the events that are still held for an installation which the server has deleted.</summary>
    Task RetireInstallationEventsAsync(string installationId, CancellationToken cancellationToken);
}

/// <summary>
/// The way to one push provider, for one run of the client. Properties may be read and events raised on any thread. A transport that is
/// disposable is disposed after it was stopped.
/// </summary>
public interface IPushTransport : IPushNotificationEventSource
{
    PushProviderId Id { get; }

    PushTransportCapabilities Capabilities { get; }

    PushTransportSnapshot? Snapshot { get; }

    /// <exception cref="PushTransportUnavailableException">The provider can't work on this device.</exception>
    Task InitializeAsync(PushTransportContext context, CancellationToken cancellationToken);

    /// <summary>Only begins: the registration comes by <see cref="RegistrationChanged"/>.</summary>
    Task StartRegistrationAsync(CancellationToken cancellationToken);

    /// <summary>Stopping twice does no harm.</summary>
    Task StopAsync(CancellationToken cancellationToken);

    Task DeleteProviderRegistrationAsync(CancellationToken cancellationToken);

    /// <summary>Never asks the user.</summary>
    Task<PushAuthorizationSnapshot?> GetPresentationAuthorizationAsync(CancellationToken cancellationToken);

    Task<PushAuthorizationSnapshot?> RequestPresentationAuthorizationAsync(
        PushAuthorizationOptions options, CancellationToken cancellationToken);

    event Action<PushRegistrationChanged>? RegistrationChanged;
}

/// <summary>The provider can't work on this device or in this build.</summary>
public sealed class PushTransportUnavailableException(string? reason, Exception? innerException = null)
    : Exception(string.IsNullOrWhiteSpace(reason) ? "Push transport is unavailable." : reason, innerException)
{
    /// <summary>A short lower-case code.</summary>
    public string Reason { get; } = string.IsNullOrWhiteSpace(reason) ? "unavailable" : reason.Trim();
}

/// <summary>For whom a transport works.</summary>
public sealed class PushTransportContext
{
    public PushTransportContext(string installationId, PushBuildProfile buildProfile)
    {
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("Installation ID cannot be empty.", nameof(installationId));
        ArgumentNullException.ThrowIfNull(buildProfile);
        InstallationId = installationId;
        BuildProfile = buildProfile;
    }

    public string InstallationId { get; }

    public PushBuildProfile BuildProfile { get; }
}
