/// <summary>What the device says about reminders.</summary>
public static class NotificationHelper
{
    /// <summary>Above 0: the game may show them. A desktop asks nobody.</summary>
    public static int GetCurrentNotificationsStatus() => 1;
}
