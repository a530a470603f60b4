namespace Tamberly.Beaconry.Core;

/// <summary>From a transport: a message has arrived.</summary>
public sealed class PushNotificationReceived(
    PushProviderId providerId, PushMessage message, bool isForeground, DateTimeOffset receivedAt, string eventId)
{
    public PushProviderId ProviderId { get; } = providerId;

    public PushMessage Message { get; } = message ?? throw new ArgumentNullException(nameof(message));

    public bool IsForeground { get; } = isForeground;

    public DateTimeOffset ReceivedAt { get; } = receivedAt;

    /// <summary>The same for every delivery of the same message.</summary>
    public string EventId { get; } = NormalizeEventId(eventId);

    internal static string NormalizeEventId(string value) => string.IsNullOrWhiteSpace(value) || value.Length > 512
        ? throw new ArgumentException("A transport event ID must be non-empty and at most 512 characters.", nameof(value))
        : value.Trim();
}

/// <summary>From a transport: the user has opened a notification.</summary>
public sealed class PushNotificationOpened(
    PushProviderId providerId, PushMessage message, string? actionId, bool isColdStart, DateTimeOffset openedAt, string eventId)
{
    public PushProviderId ProviderId { get; } = providerId;

    public PushMessage Message { get; } = message ?? throw new ArgumentNullException(nameof(message));

    public string? ActionId { get; } = actionId;

    /// <summary>It started the program.</summary>
    public bool IsColdStart { get; } = isColdStart;

    public DateTimeOffset OpenedAt { get; } = openedAt;

    public string EventId { get; } = PushNotificationReceived.NormalizeEventId(eventId);
}

/// <summary>From a transport: its registration was made, replaced or lost, or making it failed.</summary>
/// <param name="reason">A short lower-case code of the transport's own.</param>
public sealed class PushRegistrationChanged(
    PushRegistration? previousRegistration, PushRegistration? registration, string reason, DateTimeOffset observedAt, string? error = null)
{
    public PushRegistration? PreviousRegistration { get; } = previousRegistration;

    public PushRegistration? Registration { get; } = registration;

    public string Reason { get; } = reason;

    public DateTimeOffset ObservedAt { get; } = observedAt;

    public string? Error { get; } = error;
}

/// <summary>For the game: a message has arrived and is stored.</summary>
public sealed class PushMessageEvent(PushProviderId providerId, PushMessage message, bool isForeground, DateTimeOffset occurredAt)
{
    public PushProviderId ProviderId { get; } = providerId;

    public PushMessage Message { get; } = message ?? throw new ArgumentNullException(nameof(message));

    public bool IsForeground { get; } = isForeground;

    public DateTimeOffset OccurredAt { get; } = occurredAt;
}

/// <summary>For the game: a notification was opened, and that is stored.</summary>
public sealed class PushOpenedEvent(
    PushProviderId providerId, PushMessage message, string? actionId, bool isColdStart, DateTimeOffset occurredAt)
{
    public PushProviderId ProviderId { get; } = providerId;

    public PushMessage Message { get; } = message ?? throw new ArgumentNullException(nameof(message));

    public string? ActionId { get; } = actionId;

    public bool IsColdStart { get; } = isColdStart;

    public DateTimeOffset OccurredAt { get; } = occurredAt;
}
