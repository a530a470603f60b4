using Quorvel.CoreUtil;

/// <summary>A notification as it was sent, to send it once more.</summary>
public sealed record NotificationInfo(
    string Title, string Text, DateTime Time, string SmallIcon = "", string LargeIcon = "", TimeSpan RepeatInterval = default, Color Color = default,
    string IntentData = "");

/// <summary>Sends notifications. This one has no device to show them.</summary>
public class BaseNotificationSender
{
    public virtual void Init() { }

    /// <summary>Forgets what was sent, on the device too.</summary>
    public virtual void ResetNotificationChannel() { }

    public virtual void ReSendNotification() { }

    /// <returns>Its id.</returns>
    public virtual int SendNotification(NotificationInfo info) => 0;

    /// <summary>So long from now, by the server's clock.</summary>
    public virtual int SendNotification(
        string title, string text, int day, int hour, int minute, int second, string smallIconId = "", string largeIconId = "") => 0;

    /// <param name="delay">Seconds; 5 at least.</param>
    public virtual int SendNotification(
        string title, string text, long delay, string smallIcon = "", string largeIcon = "", string intentData = "", Color color = default,
        TimeSpan repeatInterval = default) => 0;

    public virtual int SendRepeatingNotification(
        string title, string text, int day, int hour, int minute, int second, long timeoutMs, string smallIconId = "", string largeIconId = "") => 0;

    public virtual int SendRepeatingNotification(
        string title, string text, long delay, long timeoutMs, string smallIconId = "", string largeIconId = "") => 0;

    /// <summary>The interval is the notification's own.</summary>
    public virtual int SendRepeatingNotification(NotificationInfo info, long timeoutMs) => 0;

    public virtual void CleanNotification() { }

    /// <summary>One for each type: it replaces the one before. Never shown while the game is in front.</summary>
    public virtual void ScheduleTypedNotification(
        int typeId, string title, string text, long delaySeconds, string smallIcon, string largeIcon, string intentData, Color color,
        TimeSpan repeatInterval) { }

    public virtual void CancelTypedNotification(int typeId) { }

    public virtual void ClearDisplayedNotifications() { }
}

/// <summary>Sends through the device. Making one cancels whatever earlier runs have left there.</summary>
public sealed class AndroidNotificationSender : BaseNotificationSender
{
    public const int TypedNotificationBaseId = 10_000;

    private const long ShortestDelay = 5;

    private readonly List<NotificationInfo> sent = [];
    private int lastId;

    public AndroidNotificationSender() => ResetNotificationChannel();

    private static INotificationCenter Device => NotificationCenter.Current;

    private static DateTime After(long seconds) => Device.Now.AddSeconds(Math.Max(seconds, ShortestDelay));

    public override void ResetNotificationChannel() => CleanNotification();

    public override void ReSendNotification()
    {
        if (sent.Count == 0)
            return;
        ResetNotificationChannel();
        sent.ForEach(info => SendNotification(info));
    }

    public override int SendNotification(NotificationInfo info)
    {
        Device.Schedule(++lastId, new DeviceNotification(info.Title, info.Text, info.Time, info.IntentData, info.RepeatInterval));
        return lastId;
    }

    private int Keep(NotificationInfo info)
    {
        sent.Add(info);
        return SendNotification(info);
    }

    public override int SendNotification(
        string title, string text, int day, int hour, int minute, int second, string smallIconId = "", string largeIconId = "") =>
        Keep(new NotificationInfo(title, text, TimeUtil.Now + new TimeSpan(day, hour, minute, second), smallIconId, largeIconId));

    public override int SendNotification(
        string title, string text, long delay, string smallIcon = "", string largeIcon = "", string intentData = "", Color color = default,
        TimeSpan repeatInterval = default) =>
        Keep(new NotificationInfo(title, text, After(delay), smallIcon, largeIcon, repeatInterval, color, intentData));

    public override int SendRepeatingNotification(
        string title, string text, int day, int hour, int minute, int second, long timeoutMs, string smallIconId = "", string largeIconId = "") =>
        Keep(new NotificationInfo(
            title, text, TimeUtil.Now + new TimeSpan(day, hour, minute, second), smallIconId, largeIconId, TimeSpan.FromMilliseconds(timeoutMs)));

    public override int SendRepeatingNotification(
        string title, string text, long delay, long timeoutMs, string smallIconId = "", string largeIconId = "") =>
        Keep(new NotificationInfo(title, text, After(delay), smallIconId, largeIconId, TimeSpan.FromMilliseconds(timeoutMs)));

    public override int SendRepeatingNotification(NotificationInfo info, long timeoutMs) => SendNotification(info);

    public override void CleanNotification()
    {
        lastId = 0;
        Device.CancelAll();
        Device.ClearDisplayed();
    }

    public override void ScheduleTypedNotification(
        int typeId, string title, string text, long delaySeconds, string smallIcon, string largeIcon, string intentData, Color color,
        TimeSpan repeatInterval) => Device.Schedule(
        typeId + TypedNotificationBaseId,
        new DeviceNotification(title, text, After(delaySeconds), intentData, repeatInterval, ShowsInForeground: false));

    public override void CancelTypedNotification(int typeId) => Device.Cancel(typeId + TypedNotificationBaseId);

    public override void ClearDisplayedNotifications() => Device.ClearDisplayed();
}
