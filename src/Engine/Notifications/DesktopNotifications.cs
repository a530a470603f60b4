/*
 * Holds scheduled notifications in memory by id, with a single timer for the earliest. Schedule,
 * Cancel and CancelAll change the table and then call SetAlarm; the timer posts ShowDue to the
 * main thread, which shows what is due, puts repeating ones back with their next time and sets the
 * alarm again. Show tries the session bus and falls back to a line in the journal. A tap comes
 * back through the bus to Open, which records it and raises Opened. The table has no lock, so it
 * belongs to the main thread.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablet.Engine;

/// <summary>
/// Keeps notifications until they fall due. Then the desktop shows them, or the journal has them where no desktop does.
/// A desktop asks nobody for permission.
/// </summary>
public class DesktopNotifications(TimeProvider? clock = null) : INotificationCenter
{
    // Timers go no further, and clocks are set.
    private static readonly TimeSpan LongestWait = TimeSpan.FromHours(1);

    private readonly TimeProvider clock = clock ?? TimeProvider.System;
    private readonly Dictionary<int, DeviceNotification> scheduled = [];
    private ITimer? alarm;
    /// <summary>
    /// Stays null until a notification is first shown and a session bus is found; then it is kept,
    /// so the Tapped handler is attached once.
    /// </summary>
    private BusNotifications? bus;

    /// <summary>A line of JSON for each notification that no desktop has shown.</summary>
    public static string JournalPath => Path.Combine(Storage.PersistentFolder, "notifications.jsonl");

    public NotificationPermission Permission => NotificationPermission.Allowed;

    public DeviceNotification? LastOpened { get; private set; }

    public event Action<DeviceNotification>? Opened;

    public DateTime Now => clock.GetLocalNow().DateTime;

    public void RequestPermission() { }

    public void Schedule(int id, DeviceNotification notification)
    {
        scheduled[id] = notification;
        SetAlarm();
    }

    public void Cancel(int id)
    {
        if (scheduled.Remove(id))
            SetAlarm();
    }

    public void CancelAll()
    {
        scheduled.Clear();
        SetAlarm();
    }

    public void ClearDisplayed() => bus?.Clear();

    private void SetAlarm()
    {
        // If the old timer has already posted ShowDue, that does no harm to the table: it shows
        // only what is due by then and sets the alarm afresh.
        alarm?.Dispose();
        alarm = null;
        if (scheduled.Count == 0)
            return;
        var wait = scheduled.Values.Min(static one => one.Due) - Now;
        // A due time already past gives a negative wait, which becomes zero. One three hours off
        // is cut to one hour: ShowDue then finds nothing due and measures again by the clock as it
        // stands.
        wait = wait < TimeSpan.Zero ? TimeSpan.Zero : wait > LongestWait ? LongestWait : wait;
        // Fires once, since ShowDue sets the next alarm itself.
        alarm = clock.CreateTimer(_ => MainThread.Post(ShowDue), null, wait, Timeout.InfiniteTimeSpan);
    }

    private void ShowDue()
    {
        var now = Now;
        // The loop writes to the table, so it walks a copy, earliest first.
        foreach (var (id, notification) in scheduled.Where(one => one.Value.Due <= now).OrderBy(static one => one.Value.Due).ToList())
        {
            var next = notification.Due;
            // Steps over missed repeats, so that they show once together: due at 10:00, hourly,
            // with the clock at 12:30, gives 13:00. Without an interval the time stays in the past
            // and the entry is removed below.
            while (notification.RepeatInterval > TimeSpan.Zero && next <= now)
                next += notification.RepeatInterval;
            if (next > now)
                scheduled[id] = notification with { Due = next };
            else
                scheduled.Remove(id);
            // Comes after the rescheduling, so a repeating notification that is dropped in the
            // foreground still falls due next time.
            if (notification.ShowsInForeground || GameLoop.IsPaused || !GameLoop.HasFocus)
                Show(notification);
        }
        SetAlarm();
    }

    protected virtual void Show(DeviceNotification notification) => _ = ShowOnDesktop(notification);

    private async Task ShowOnDesktop(DeviceNotification notification)
    {
        if (bus is null && (bus = BusNotifications.OfSession) is { } found)
            found.Tapped += tapped => MainThread.Post(() => Open(tapped));
        if (bus is null || !await bus.Show(notification))
            WriteJournal(notification);
    }

    private void WriteJournal(DeviceNotification notification)
    {
        try
        {
            var entry = new NotificationEntry(
                Now.ToString("s", CultureInfo.InvariantCulture), notification.Title, notification.Text, notification.IntentData);
            Directory.CreateDirectory(Storage.PersistentFolder);
            File.AppendAllText(JournalPath, JsonSerializer.Serialize(entry, NotificationFormat.Default.NotificationEntry) + "\n");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[DesktopNotifications] A notification is lost: {exception.Message}");
        }
    }

    /// <summary>The player has tapped it.</summary>
    private void Open(DeviceNotification notification)
    {
        WindowHost.BringToFront();
        // Set before the event is raised, so that handlers, and code that looks only later, find
        // it here.
        LastOpened = notification;
        Callbacks.Run(() => Opened?.Invoke(notification));
    }
}

internal sealed record NotificationEntry(string At, string Title, string Text, string Intent);

[JsonSerializable(typeof(NotificationEntry))]
internal sealed partial class NotificationFormat : JsonSerializerContext;
