using Quorvel;

/// <summary>Whether the device lets the game show notifications, as the device last said.</summary>
public sealed class NotificationsStatusListener : Singleton<NotificationsStatusListener>
{
    public bool isNotificationsOn { get; private set; }

    public static bool GetMobileNotificationStatus()
    {
        var isOn = NotificationHelper.GetCurrentNotificationsStatus() > 0;
        LogUtil.Information("GetMobileNotificationStatus : {0}", isOn);
        return isOn;
    }

    /// <summary>For a message from outside; an empty one means no.</summary>
    public void RefreshNotificationsStatus(string status) => isNotificationsOn = !string.IsNullOrEmpty(status);
}
