using Quorvel;

/// <summary>What the device says about reminders.</summary>
public static class NotificationHelper
{
    /// <summary>Above 0: the game may show notifications.</summary>
    public static int GetCurrentNotificationsStatus() => NotificationCenter.Current.Permission == NotificationPermission.Allowed ? 1 : 0;

    /// <summary>Desktops have no common address for these settings, and the game is always allowed there.</summary>
    public static void RedirectToSetting() => LogUtil.Information("[NotificationHelper] This device has no settings for notifications.");
}
