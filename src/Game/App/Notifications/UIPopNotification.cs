using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Invites the player to let the game send reminders.</summary>
public sealed class UIPopNotification : UIOrvaneAnimView
{
    /// <summary>Whether the device lets the game show reminders at all.</summary>
    public static bool GetMobileNotificationStatus() => NotificationsStatusListener.GetMobileNotificationStatus();

    public void OnAllowButtonClick()
    {
        Close();
        var settings = UserDataManager.Instance;
        if (GetMobileNotificationStatus() && settings is { IsNotificationOn: true, IsNotificationEventOn: true, IsNotificationChapterUpdateOn: true })
            UITipCache.Instance.AddTipsDict("UI_NOTIFICATIONS_ALL_OPEN_TIP");
        else
            WindowManager.Instance?.LoadPage<UISubviewSettings>()?.Open();
    }
}
