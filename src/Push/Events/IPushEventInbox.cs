/*
 * Defines the queue that holds push events between a transport and the game, the event it carries,
 * and a version of the queue that lives in memory. An event is built from a received or an opened
 * notification, enters through EnqueueAsync and leaves through AcknowledgeAsync. In the memory
 * version the waiting events and the ids seen so far share one lock. An id stays in the seen set
 * after its event is acknowledged, so a late second delivery is refused until ClearAsync empties
 * both.
 */
namespace Tamberly.Beaconry.Core;

/// <summary>Keeps events in the order of their arrival until the game has dealt with them.</summary>
public interface IPushEventInbox
{
    /// <returns>False: an event with that id was there before.</returns>
    Task<bool> EnqueueAsync(PushPendingEvent pendingEvent, CancellationToken cancellationToken);

    /// <summary>A copy, oldest first. Any thread.</summary>
    IReadOnlyList<PushPendingEvent> GetPendingEvents();

    /// <summary>
    /// An id that isn't pending is no error: nothing is removed and the task ends normally.
    /// </summary>
    Task AcknowledgeAsync(string eventId, CancellationToken cancellationToken);

    /// <summary>
    /// Forgets the seen ids too, so an event that was delivered before can be enqueued again
    /// afterwards.
    /// </summary>
    Task ClearAsync(CancellationToken cancellationToken);
}

/// <summary>Marks an inbox that outlives the program: only there are a transport's events safe.</summary>
public interface IDurablePushEventInbox : IPushEventInbox;

/// <summary>
/// The durable inbox writes these numbers into its record, so renumbering them would change what
/// stored events mean.
/// </summary>
public enum PushPendingEventKind
{
    Received = 0,
    Opened = 1,
}

/// <summary>An event that waits for the game.</summary>
public sealed class PushPendingEvent
{
    public PushPendingEvent(
        string eventId, PushPendingEventKind kind, PushProviderId providerId, PushMessage message, bool isForeground, bool isColdStart,
        string? actionId, DateTimeOffset occurredAt)
    {
        if (string.IsNullOrWhiteSpace(eventId))
            throw new ArgumentException("Pending event ID cannot be empty.", nameof(eventId));
        ArgumentNullException.ThrowIfNull(message);
        // Trimmed because inboxes compare ids character by character: " id-7" and "id-7" must
        // count as one event.
        EventId = eventId.Trim();
        Kind = kind;
        ProviderId = providerId;
        Message = message;
        IsForeground = isForeground;
        IsColdStart = isColdStart;
        ActionId = actionId;
        OccurredAt = occurredAt;
    }

    /// <summary>The same for every delivery of the same event.</summary>
    public string EventId { get; }

    public PushPendingEventKind Kind { get; }

    public PushProviderId ProviderId { get; }

    public PushMessage Message { get; }

    public bool IsForeground { get; }

    public bool IsColdStart { get; }

    public string? ActionId { get; }

    public DateTimeOffset OccurredAt { get; }

    /// <summary>
    /// The notification says nothing of a cold start or an action, so these become false and null.
    /// </summary>
    public static PushPendingEvent FromReceived(PushNotificationReceived value)
    {
        ArgumentNullException.ThrowIfNull(value);
        return new PushPendingEvent(
            value.EventId, PushPendingEventKind.Received, value.ProviderId, value.Message, value.IsForeground, false, null, value.ReceivedAt);
    }

    /// <summary>
    /// The notification has no foreground flag, so IsForeground is false here whatever the state of
    /// the program was.
    /// </summary>
    public static PushPendingEvent FromOpened(PushNotificationOpened value)
    {
        ArgumentNullException.ThrowIfNull(value);
        return new PushPendingEvent(
            value.EventId, PushPendingEventKind.Opened, value.ProviderId, value.Message, false, value.IsColdStart, value.ActionId,
            value.OpenedAt);
    }
}

/// <summary>Forgets everything with the program. Any thread.</summary>
public sealed class InMemoryPushEventInbox : IPushEventInbox
{
    private readonly Lock gate = new();
    private readonly List<PushPendingEvent> pending = [];
    /// <summary>
    /// Acknowledging removes nothing here, so the set grows with each new event until ClearAsync.
    /// </summary>
    private readonly HashSet<string> seen = new(StringComparer.Ordinal);

    public Task<bool> EnqueueAsync(PushPendingEvent pendingEvent, CancellationToken cancellationToken)
    {
        ArgumentNullException.ThrowIfNull(pendingEvent);
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
        {
            // The test and the entry are one step under the lock: of two threads that bring the
            // same id, one gets true and the other false.
            var isNew = seen.Add(pendingEvent.EventId);
            if (isNew)
                pending.Add(pendingEvent);
            return Task.FromResult(isNew);
        }
    }

    public IReadOnlyList<PushPendingEvent> GetPendingEvents()
    {
        lock (gate)
            return pending.ToList().AsReadOnly();
    }

    public Task AcknowledgeAsync(string eventId, CancellationToken cancellationToken)
    {
        if (string.IsNullOrWhiteSpace(eventId))
            throw new ArgumentException("Pending event ID cannot be empty.", nameof(eventId));
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
        {
            var index = pending.FindIndex(one => one.EventId == eventId);
            if (index >= 0)
                pending.RemoveAt(index);
        }
        return Task.CompletedTask;
    }

    public Task ClearAsync(CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
        {
            pending.Clear();
            seen.Clear();
        }
        return Task.CompletedTask;
    }
}
