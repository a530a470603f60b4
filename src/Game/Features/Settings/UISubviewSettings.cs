using System.Collections;
using Quorvel.Beaconry;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The page with the settings of this device. What the player switches holds at once and is saved.</summary>
public sealed partial class UISubviewSettings : UIListSubview
{
    [Field] private UISwitch sound = null!;
    [Field] private UISwitch music = null!;
    [Field] private UISwitch adultContent = null!;
    [Field] private UISwitch advertisement = null!;
    [Field] private UISwitch _Notification = null!;
    [Field] private UISwitch _ChapterUpdate = null!;
    [Field] private UISwitch _EventNoti = null!;
    [Field] private UISettingStoryNotifi _StoryNotifi = null!;
    [Field] private SceneObject _deleteAccountNode = null!;
    [Field] private Button _btnDeleteAccount = null!;

    /// <summary>For developers: English or Simplified Chinese.</summary>
    [Field] private UISwitch _CheatLanguageSwitch = null!;

    private bool _notificationPermissionRequestRunning;

    /// <summary>What the device said when the page opened, or when its window was left.</summary>
    private bool isAllowed;

    private static UserDataManager Settings => UserDataManager.Instance;

    /// <summary>Whether the device lets the game show notifications.</summary>
    public static bool GetMobileNotificationStatus() => NotificationsStatusListener.GetMobileNotificationStatus();

    protected override void OnStart()
    {
        InitFit();
        InitView();
        RegisterButton();
    }

    protected override void OnFocus(bool focused) => OnApplicationFocus(focused);

    public void InitFit()
    {
        FitScreen();
        TamberEventManager.Raise(new HideTopBarEvent());
    }

    /// <summary>The player may have been in the device's settings. What they chose here stays unless something has changed there.</summary>
    public void OnApplicationFocus(bool focused)
    {
        var wasAllowed = isAllowed;
        isAllowed = GetMobileNotificationStatus();
        if (!focused || isAllowed == wasAllowed || isAllowed == Settings.IsNotificationOn)
            return;
        LogUtil.Information($"NotificationSetting Switch MobileNotification to {isAllowed}");
        SwitchNotificationState(isAllowed);
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public void InitView()
    {
        isAllowed = GetMobileNotificationStatus();
        sound.SetQuietly(Settings.IsSoundOn);
        music.SetQuietly(Settings.IsMusicOn);
        adultContent.SetQuietly(Settings.IsAdultContentOn);
        advertisement.SetQuietly(Settings.IsAdOn);
        _CheatLanguageSwitch.Object.SetActive(RuntimeIndicator.EnableIndicator);
        _CheatLanguageSwitch.SetQuietly(DataEntityManager.Instance.LanguageCode == ELanguageCode.Hans);
        if (Settings.IsNotificationOn && !GetMobileNotificationStatus())
            SwitchNotificationState(false);
        else
            ShowNotifications();
        _deleteAccountNode.SetActive(false);
    }

    public void TryOpenServiceView() => LegalTexts.OpenTerms(isOverPage: true);

    public void TryOpenPrivacyPolicyView() => LegalTexts.OpenPolicy(isOverPage: true);

    public void TryOpenContactView() => UIContactView.ContactUs();

    public void TryOpenFeedbackView() => OpenPopup("UIPopCommonFeedback");

    public void TryOpenCleanCacheView() => OpenPopup(nameof(UIPopCleanCache));

    /// <summary>All three kinds at once, as the device says.</summary>
    public void SwitchNotificationState(bool isOn)
    {
        Settings.SwitchNotificationTo(isOn);
        Settings.SwitchChapterUpdateTo(isOn);
        Settings.SwitchNotificationEventTo(isOn);
        ShowNotifications();
        Settings.Save();
        NotificationsManager.Instance?.OnNotificationSettingChanged();
    }

    private static void OpenPopup(string name) => WindowManager.Instance?.LoadPanel<UIBaseAnimationView>(name)?.Open();

    private void RegisterButton()
    {
        sound.Clicked.AddListener(TrySwitchSound);
        music.Clicked.AddListener(TrySwitchMusic);
        adultContent.Clicked.AddListener(TrySwitchAdultContent);
        advertisement.Clicked.AddListener(TrySwitchAdvertisement);
        _Notification.Clicked.AddListener(TrySwitchNotification);
        _ChapterUpdate.Clicked.AddListener(TrySwitchChapterUpdate);
        _EventNoti.Clicked.AddListener(TrySwitchEvent);
        _btnDeleteAccount.Clicked.AddListener(OpenDeleteAccountConfirmView);
        _CheatLanguageSwitch.Clicked.AddListener(OnSwitchCheatLanguage);
    }

    private void TrySwitchSound()
    {
        Switch(sound, Settings.SwitchSound);
        AurivoxAudioManager.Instance.RefreshSFXControl();
    }

    private void TrySwitchMusic()
    {
        Switch(music, Settings.SwitchMusic);
        AurivoxAudioManager.Instance.RefreshBGMControl();
    }

    private void TrySwitchAdultContent()
    {
        if (Settings.IsAdultContentOn)
        {
            SwitchAdultContent();
            return;
        }
        var question = UIPopCommonWarning.CreateView("LOBBY_ME_SETTINGS_ADULT_CONTENT", "LOBBY_ME_SETTINGS_ADULT_TITLE", "BTN_YES", "BTN_NO", bSingleButton: false);
        question?.RegisterButton(SwitchAdultContent, null);
        question?.Open();
    }

    private void SwitchAdultContent()
    {
        Switch(adultContent, Settings.SwitchAdultContent);
        // The lobby's lists were made before.
        TamberEventManager.Raise(new RefreshDiscoverPageViewEvent());
    }

    private void TrySwitchAdvertisement() => Switch(advertisement, Settings.SwitchAd);

    private void TrySwitchNotification()
    {
        if (!Settings.IsNotificationOn && !GetMobileNotificationStatus())
        {
            var question = UIPopCommonWarning.CreateView("WARNING_NOTIFICATION_DESC", "WARNING_NOTIFICATION_TITLE", "BUTTON_OK", "BUTTON_CLOSE", bSingleButton: false);
            question?.RegisterButton(() => StartRoutine(OpenMobileNotification()), null);
            question?.Open();
            return;
        }
        Settings.SwitchNotification();
        Settings.SwitchChapterUpdateTo(Settings.IsNotificationOn);
        Settings.SwitchNotificationEventTo(Settings.IsNotificationOn);
        _Notification.Toggle();
        ShowKinds();
        Settings.Save();
        TellNotificationChange();
    }

    private void TrySwitchChapterUpdate() => SwitchKind(_ChapterUpdate, Settings.SwitchNotificationChapterUpdate);

    private void TrySwitchEvent() => SwitchKind(_EventNoti, Settings.SwitchNotificationEvent);

    private void SwitchKind(UISwitch kind, Action change)
    {
        if (!_Notification.IsOn)
            return;
        Switch(kind, change);
        TellNotificationChange();
    }

    private static void TellNotificationChange()
    {
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.Notification);
        NotificationsManager.Instance?.OnNotificationSettingChanged();
    }

    private static void Switch(UISwitch shown, Action change)
    {
        change();
        Settings.Save();
        if (shown.Alive())
            shown.Toggle();
    }

    private void ShowNotifications()
    {
        _Notification.SetQuietly(Settings.IsNotificationOn);
        ShowKinds();
    }

    private void ShowKinds()
    {
        _ChapterUpdate.SetQuietly(Settings.IsNotificationChapterUpdateOn);
        _EventNoti.SetQuietly(Settings.IsNotificationEventOn);
        _StoryNotifi.Show(Settings.IsNotificationOn);
    }

    /// <summary>Asks the device; if it still says no, the player finds its settings open.</summary>
    private IEnumerator OpenMobileNotification()
    {
        if (_notificationPermissionRequestRunning)
            yield break;
        _notificationPermissionRequestRunning = true;
        try
        {
            var answer = TalewispIntegration.RequestPresentationPermissionAsync();
            yield return Wait.For(answer);
            if (!answer.IsCompletedSuccessfully)
                LogUtil.Warning("[Talewisp] Notification permission is unavailable; use system settings.");
        }
        finally
        {
            _notificationPermissionRequestRunning = false;
        }
        if (GetMobileNotificationStatus())
            SwitchNotificationState(true);
        else
            NotificationHelper.RedirectToSetting();
    }

    private void OnSwitchCheatLanguage()
    {
        _CheatLanguageSwitch.Toggle();
        var isChinese = DataEntityManager.Instance.LanguageCode == ELanguageCode.Hans;
        Settings.ChangeLanguageCode((int)(isChinese ? ELanguageCode.En : ELanguageCode.Hans), isRefresh: true);
    }
}

/// <summary>The settings within a story.</summary>
public sealed class UIInGameSettings : UIOrvaneAnimView
{
    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);
}
