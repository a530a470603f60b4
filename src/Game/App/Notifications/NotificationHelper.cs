using Quorvel;

/// <summary>What the device says about reminders.</summary>
public static class NotificationHelper
{
    /// <summary>Above 0: the game may show them. A desktop asks nobody; a test says otherwise.</summary>
    public static Func<int> CurrentStatus { get; set; } = static () => NotificationCenter.Current.Permission == NotificationPermission.Allowed ? 1 : 0;

    public static int GetCurrentNotificationsStatus() => CurrentStatus();

    /// <summary>Desktops have no common address for these settings, and the game is always allowed there.</summary>
    public static void RedirectToSetting() => LogUtil.Information("[NotificationHelper] This device has no settings for notifications.");
}
