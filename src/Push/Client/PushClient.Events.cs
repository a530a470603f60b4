/*
 * Takes push events from a transport into the inbox and tells the game of them through the
 * dispatcher. A BoundNotificationEventSink passes an event to AcceptFromTransportAsync, which
 * checks that it still belongs here; StoreAndPublishAsync then stores it, queues a report and
 * posts the callback. The disposition tells the transport whether the event was taken, should come
 * again or is dropped. eventGate keeps storing, acknowledging and clearing apart, while the lock
 * guards the flags and deferredEventCallbacks. A callback reaches the game only if its event is
 * still in that list.
 */
using System.Runtime.ExceptionServices;
using Fablet.Engine;

namespace Tamberly.Beaconry.Core;

public sealed partial class PushClient
{
    /// <summary>Stored events that the game hasn't heard of yet, oldest first.</summary>
    private readonly List<PushPendingEvent> deferredEventCallbacks = [];

    /// <summary>
    /// While this is false and no deletion runs, arriving events are discarded; posted callbacks
    /// don't enter the game either.
    /// </summary>
    private bool acceptTransportEvents;

    /// <summary>The server has forgotten the installation, and what still comes for it is nobody's.</summary>
    private bool transportEventLifecycleRetired;
    /// <summary>
    /// Callbacks inside the game right now, counted under the lock; a deletion waits for zero
    /// before it clears the inbox.
    /// </summary>
    private int activeEventCallbacks;
    /// <summary>
    /// Exists only while somebody waits for running callbacks.
    /// </summary>
    private TaskCompletionSource? eventCallbacksDrained;

    /// <summary>Ties events to the transport and the installation that they came for.</summary>
    private sealed class BoundNotificationEventSink(PushClient owner, IPushTransport transport, string installationId) : IPushNotificationEventSink
    {
        /// <summary>
        /// A null notification is answered with Discarded instead of an exception into the
        /// transport.
        /// </summary>
        public Task<PushTransportEventDisposition> AcceptReceivedAsync(
            PushNotificationReceived? notification, CancellationToken cancellationToken) => notification is null
            ? Task.FromResult(PushTransportEventDisposition.Discarded)
            : owner.AcceptFromTransportAsync(PushPendingEvent.FromReceived(notification), transport, installationId, cancellationToken);

        public Task<PushTransportEventDisposition> AcceptOpenedAsync(
            PushNotificationOpened? notification, CancellationToken cancellationToken) => notification is null
            ? Task.FromResult(PushTransportEventDisposition.Discarded)
            : owner.AcceptFromTransportAsync(PushPendingEvent.FromOpened(notification), transport, installationId, cancellationToken);
    }

    /// <summary>
    /// An event can show up here before its callback has run, because it is stored first.
    /// </summary>
    public IReadOnlyList<PushPendingEvent> GetPendingEvents() => inbox.GetPendingEvents();

    /// <summary>
    /// An event acknowledged before its callback has run leaves the deferred list too, so the game
    /// isn't told of it afterwards.
    /// </summary>
    public async Task AcknowledgePendingEventAsync(string eventId, CancellationToken cancellationToken = default)
    {
        eventId = eventId?.Trim() ?? "";
        // Measured after trimming: 512 characters pass and 513 don't. Null has become empty and is
        // refused here.
        if (eventId.Length is 0 or > 512)
            throw new ArgumentException("An event id is required and must be at most 512 characters.", nameof(eventId));
        await eventGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            // The inbox goes first: if it fails, the deferred entry stays and the callback can
            // still run.
            await inbox.AcknowledgeAsync(eventId, cancellationToken).ConfigureAwait(false);
            lock (gate)
                TakeDeferredLocked(eventId);
        }
        finally
        {
            eventGate.Release();
        }
    }

    private bool TakeDeferredLocked(string eventId) => deferredEventCallbacks.RemoveAll(one => one.EventId == eventId) > 0;

    private async Task<PushTransportEventDisposition> AcceptFromTransportAsync(
        PushPendingEvent value, IPushTransport expectedTransport, string expectedInstallationId, CancellationToken cancellationToken)
    {
        // An event that names another provider than its transport is dropped before any state is
        // looked at.
        if (value.ProviderId != expectedTransport.Id)
            return PushTransportEventDisposition.Discarded;
        long lifecycle;
        lock (gate)
        {
            // The number at arrival is kept, so that later steps can tell whether a deletion has
            // begun since.
            lifecycle = lifecycleVersion;
            if (!ReferenceEquals(expectedTransport, transport) || expectedInstallationId != installationId)
                return PushTransportEventDisposition.Discarded;
            if (DispositionLocked() is not PushTransportEventDisposition.Accepted and var refused)
                return refused;
        }
        // Accepted would let the transport forget the event, so an inbox that isn't durable asks
        // for it again.
        return inbox is IDurablePushEventInbox
            ? await StoreAndPublishAsync(value, lifecycle, expectedInstallationId, cancellationToken).ConfigureAwait(false)
            : PushTransportEventDisposition.RetryLater;
    }

    /// <summary>
    /// During a deletion the answer depends on the server: before it has agreed, the event should
    /// come again, since the deletion may still fail; afterwards it is dropped.
    /// </summary>
    private PushTransportEventDisposition DispositionLocked() => deleteInProgress
        ? transportEventLifecycleRetired ? PushTransportEventDisposition.Discarded : PushTransportEventDisposition.RetryLater
        : acceptTransportEvents && transport is not null ? PushTransportEventDisposition.Accepted
        : PushTransportEventDisposition.Discarded;

    /// <param name="lifecycle">When the event came.</param>
    private PushTransportEventDisposition DispositionLocked(long lifecycle, string owner) =>
        owner != installationId || (!deleteInProgress && lifecycleVersion != lifecycle && transportEventLifecycleRetired)
            ? PushTransportEventDisposition.Discarded
            : DispositionLocked();

    private async Task<PushTransportEventDisposition> StoreAndPublishAsync(
        PushPendingEvent value, long lifecycle, string owner, CancellationToken cancellationToken)
    {
        Exception? reportFailure = null;
        PushTransportEventDisposition disposition;
        long publishingLifecycle;
        bool isOwed;
        await eventGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            // Checked again because a deletion may have started during the wait for eventGate.
            lock (gate)
                if (DispositionLocked(lifecycle, owner) is not PushTransportEventDisposition.Accepted and var refused)
                    return refused;
            bool isNew;
            try
            {
                isNew = await inbox.EnqueueAsync(value, cancellationToken).ConfigureAwait(false);
            }
            catch (ArgumentException exception)
            {
                // No later delivery would fare better, and the events behind it must not wait for ever.
                Log.Warning($"[PushClient] An event can't be kept: {exception.Message}");
                return PushTransportEventDisposition.Discarded;
            }
            // A failed report must not keep the game from hearing of the event, so the exception
            // is held back until the callback is posted.
            try
            {
                // A second delivery came later: the report tells of the first, or the outbox would take the event for another one.
                var reported = isNew ? value : inbox.GetPendingEvents().FirstOrDefault(one => one.EventId == value.EventId);
                // Null when a repeated event is no longer pending, for example because it was
                // acknowledged; then no report is made.
                if (reported is not null)
                    await EnqueueEventReportIfConfiguredAsync(reported, lifecycle, cancellationToken).ConfigureAwait(false);
            }
            catch (Exception exception)
            {
                reportFailure = exception;
            }
            lock (gate)
            {
                // Read afresh, since a failed deletion may have raised it: an event that came at 4
                // must be posted with 5, or TryEnterEventCallback would refuse it.
                publishingLifecycle = lifecycleVersion;
                disposition = DispositionLocked(lifecycle, owner);
                // During a deletion the event is held: should the deletion fail, the game still hears of the event.
                if (isNew && disposition != PushTransportEventDisposition.Discarded)
                    deferredEventCallbacks.Add(value);
                // A repeated event whose callback is still owed is posted once more; whichever
                // callback runs first takes the entry, and the other finds none.
                isOwed = disposition == PushTransportEventDisposition.Accepted
                    && deferredEventCallbacks.Exists(one => one.EventId == value.EventId);
            }
        }
        finally
        {
            eventGate.Release();
        }
        // Posted after eventGate is released. The dispatcher may run the handler at once, and one
        // that blocks on acknowledging the event would otherwise wait for a gate held by its own
        // caller.
        if (isOwed)
            PublishDeferredEventCallback(value, publishingLifecycle);
        // A failure that may pass is thrown to the transport although the event is stored. If the
        // event is delivered again while still pending, just the report is tried anew. Dispatching
        // it this way keeps the first stack trace.
        if (disposition == PushTransportEventDisposition.Accepted && reportFailure is not null
            && !TryHandlePermanentEventReportFailure(reportFailure, lifecycle, owner))
            ExceptionDispatchInfo.Throw(reportFailure);
        return disposition;
    }

    private async Task EnqueueEventReportIfConfiguredAsync(PushPendingEvent value, long lifecycle, CancellationToken cancellationToken)
    {
        // Without an outbox or a delivery id there is nothing to report, which isn't an error.
        if (eventOutbox is null || string.IsNullOrWhiteSpace(value.Message.DeliveryId))
            return;
        PushEventReportRequest report;
        // Profile and installation id are read in one lock with the lifecycle check, so the report
        // can't mix two installations.
        lock (gate)
        {
            if (!acceptTransportEvents || deleteInProgress || lifecycleVersion != lifecycle)
                return;
            report = new PushEventReportRequest(
                value.EventId, value.Kind == PushPendingEventKind.Opened ? PushEventReportKind.Opened : PushEventReportKind.Received,
                profile?.AppId, installationId, profile?.BackendBaseUrl, value.Message.DeliveryId, value.OccurredAt, value.Message.Data);
        }
        await eventOutbox.EnqueueAsync(report, cancellationToken).ConfigureAwait(false);
    }

    /// <summary>No later delivery would fare better: the event counts as taken, and the state tells of the report.</summary>
    private bool TryHandlePermanentEventReportFailure(Exception failure, long lifecycle, string owner)
    {
        // A lasting sync failure keeps its own code and configuration errors share one. Anything
        // else gives null, which makes the caller throw.
        var code = failure switch
        {
            PushSyncException { Failure.IsTransient: false } known => known.Failure.ErrorCode,
            ArgumentException or NotSupportedException or ObjectDisposedException => "event_report_configuration_failure",
            _ => null,
        };
        if (code is null)
            return false;
        // The state is touched only if the event's installation and lifecycle are still current;
        // the failure counts as handled either way.
        ChangeIf(
            () => lifecycleVersion == lifecycle && installationId == owner && acceptTransportEvents && !deleteInProgress,
            () => (backendSync, lastError) =
                (PushBackendSyncState.Failed, code + ": notification event reporting was rejected permanently."));
        return true;
    }

    /// <summary>
    /// The entry is checked when the action runs, not when it is posted. The exit stands in a
    /// finally, because a missed one would keep a deletion waiting.
    /// </summary>
    private void PublishDeferredEventCallback(PushPendingEvent value, long lifecycle) => dispatcher.Post(() =>
    {
        if (!TryEnterEventCallback(value.EventId, lifecycle))
            return;
        try
        {
            if (value.Kind == PushPendingEventKind.Opened)
                PushListeners.InvokeSafely(
                    NotificationOpened,
                    new PushOpenedEvent(value.ProviderId, value.Message, value.ActionId, value.IsColdStart, value.OccurredAt));
            else
                PushListeners.InvokeSafely(
                    MessageReceived, new PushMessageEvent(value.ProviderId, value.Message, value.IsForeground, value.OccurredAt));
        }
        finally
        {
            ExitEventCallback();
        }
    });

    /// <summary>True once for each event.</summary>
    private bool TryEnterEventCallback(string eventId, long lifecycle)
    {
        lock (gate)
        {
            // Taking the entry comes last in the condition. A callback refused for another reason
            // leaves it in the list, where the rollback of a deletion finds it.
            if (!acceptTransportEvents || deleteInProgress || lifecycleVersion != lifecycle || !TakeDeferredLocked(eventId))
                return false;
            activeEventCallbacks++;
            return true;
        }
    }

    private void ExitEventCallback()
    {
        // The waiter is detached under the lock, so a later wait gets a new one, and is completed
        // after the lock is released.
        TaskCompletionSource? drained = null;
        lock (gate)
            if (--activeEventCallbacks == 0)
                (drained, eventCallbacksDrained) = (eventCallbacksDrained, null);
        drained?.TrySetResult();
    }

    /// <summary>Ends when no callback is inside the game any more.</summary>
    private Task GetEventCallbacksDrainedTaskLocked() => activeEventCallbacks == 0
        ? Task.CompletedTask
        : (eventCallbacksDrained ??= new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    /// <summary>No event is half stored or half acknowledged then.</summary>
    private async Task ClearInboxAfterEventBarrierAsync()
    {
        // Waits without a token, as the deletion that calls this is already past cancelling.
        await eventGate.WaitAsync().ConfigureAwait(false);
        try
        {
            await inbox.ClearAsync(default).ConfigureAwait(false);
        }
        finally
        {
            eventGate.Release();
        }
    }
}
