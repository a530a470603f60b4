using Fablet.Engine;

namespace Fablet.GameTests;

/// <summary>Shows nothing to whoever runs the tests. Its clock stands still until the test turns it.</summary>
public sealed class HandNotifications : INotificationCenter
{
    public event Action<DeviceNotification>? Opened;

    public Dictionary<int, DeviceNotification> Scheduled { get; } = [];

    public int Planned { get; private set; }

    public DateTime Now { get; set; } = new(2031, 5, 1, 12, 0, 0);

    public NotificationPermission Permission { get; set; } = NotificationPermission.Allowed;

    public DeviceNotification? LastOpened { get; private set; }

    public void RequestPermission() { }

    public void Schedule(int id, DeviceNotification notification)
    {
        Scheduled[id] = notification;
        Planned++;
    }

    public void Cancel(int id) => Scheduled.Remove(id);

    public void CancelAll() => Scheduled.Clear();

    public void ClearDisplayed() { }

    /// <summary>The player taps it.</summary>
    public void Open(string title)
    {
        var (id, notification) = Scheduled.Single(one => one.Value.Title == title);
        Scheduled.Remove(id);
        LastOpened = notification;
        Opened?.Invoke(notification);
    }
}
