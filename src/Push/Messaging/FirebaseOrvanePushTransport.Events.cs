using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.FirebaseOrvane;

public sealed partial class FirebaseOrvanePushTransport
{
    private const int MaximumPending = 256;

    /// <summary>What the sink hasn't taken yet, in the order of its arrival.</summary>
    private readonly Queue<Pending> pending = new();
    private IPushNotificationEventSink? sink;
    private bool flushing;

    /// <summary>One of the two.</summary>
    private sealed record Pending(PushNotificationReceived? Received, PushNotificationOpened? Opened);

    public int PendingEventCount => pending.Count;

    private void OnMessageReceived(FirebaseOrvaneMessage? message, int expectedGeneration)
    {
        if (!active || generation != expectedGeneration || message is null)
            return;
        try
        {
            Receive(message);
        }
        catch (Exception)
        {
            SetError("firebase_message_callback_failed");
        }
    }

    private void Receive(FirebaseOrvaneMessage message)
    {
        if (!FirebaseOrvanePayload.TryNormalize(message, out var normalized))
        {
            SetError("firebase_payload_invalid");
            return;
        }
        if (pending.Count >= MaximumPending)
        {
            SetError("firebase_managed_event_queue_full");
            return;
        }
        var now = DateTimeOffset.UtcNow;
        var eventId = FirebaseOrvanePayload.EventId(message, normalized);
        pending.Enqueue(message.NotificationOpened
            ? new Pending(null, new PushNotificationOpened(Id, normalized, null, false, now, eventId))
            : new Pending(
                new PushNotificationReceived(Id, normalized, options.IsForeground?.Invoke() ?? message.IsForeground, now, eventId), null));
        FlushInBackground();
    }

    public void SetNotificationEventSink(IPushNotificationEventSink? sink) => dispatcher.Post(() =>
    {
        this.sink = sink;
        FlushInBackground();
    });

    public Task FlushPendingEventsAsync(CancellationToken cancellationToken) =>
        dispatcher.RunAsync(() => FlushPendingEventsCoreAsync(cancellationToken), cancellationToken);

    private void FlushInBackground() => _ = FlushAndNoteFailureAsync();

    private async Task FlushAndNoteFailureAsync()
    {
        try
        {
            await FlushPendingEventsCoreAsync(default);
        }
        catch (Exception)
        {
            SetError("firebase_event_sink_failed");
        }
    }

    private async Task FlushPendingEventsCoreAsync(CancellationToken cancellationToken)
    {
        if (flushing || !active)
            return;
        flushing = true;
        try
        {
            while (active && pending.TryPeek(out var head))
            {
                cancellationToken.ThrowIfCancellationRequested();
                if (sink is not { } receiver)
                    return;
                var disposition = await FirebaseOrvaneTasks.WaitAsync(
                    head.Opened is { } opened
                        ? receiver.AcceptOpenedAsync(opened, cancellationToken)
                        : receiver.AcceptReceivedAsync(head.Received!, cancellationToken),
                    cancellationToken);
                if (disposition is not (PushTransportEventDisposition.Accepted or PushTransportEventDisposition.Discarded))
                    return;
                // The event may have been cleared away meanwhile.
                if (pending.TryPeek(out var first) && first == head)
                    pending.Dequeue();
            }
        }
        finally
        {
            flushing = false;
        }
    }

    public Task RetireInstallationEventsAsync(string installationId, CancellationToken cancellationToken) => dispatcher.RunAsync(
        () =>
        {
            if (context?.InstallationId == installationId)
                pending.Clear();
            return Task.CompletedTask;
        },
        cancellationToken);
}
