namespace Fablet.Engine;

/// <summary>Whether the player lets the game show notifications.</summary>
public enum NotificationPermission
{
    /// <summary>Nobody has asked.</summary>
    NotRequested,

    /// <summary>The device's question is on the screen.</summary>
    RequestPending,
    Allowed,
    Denied,
}

/// <summary>Something that the device shows for the game.</summary>
/// <param name="Due">By the device's clock.</param>
/// <param name="IntentData">Comes back when the player opens it.</param>
/// <param name="RepeatInterval">Zero: once.</param>
/// <param name="ShowsInForeground">False: dropped if the game is in front when it falls due.</param>
public sealed record DeviceNotification(
    string Title, string Text, DateTime Due, string IntentData = "", TimeSpan RepeatInterval = default, bool ShowsInForeground = true);

/// <summary>
/// Notifications, now and later. They know nothing of who asks: ids are the callers' own, and the same id replaces what was there.
/// Main thread only; a test sets its own.
/// </summary>
public interface INotificationCenter
{
    /// <summary>The device's clock, by which notifications fall due.</summary>
    DateTime Now { get; }

    NotificationPermission Permission { get; }

    /// <summary>Puts the question. The answer comes by <see cref="Permission"/>.</summary>
    void RequestPermission();

    void Schedule(int id, DeviceNotification notification);

    /// <summary>It won't fall due any more. What shows already stays.</summary>
    void Cancel(int id);

    void CancelAll();

    /// <summary>Takes away what shows.</summary>
    void ClearDisplayed();

    /// <summary>The one that last brought the player here.</summary>
    DeviceNotification? LastOpened { get; }

    /// <summary>The player has opened one.</summary>
    event Action<DeviceNotification>? Opened;
}

public static class NotificationCenter
{
    public static INotificationCenter Current { get; set; } = new DesktopNotifications();
}
