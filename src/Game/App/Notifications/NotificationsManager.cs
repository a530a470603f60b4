using System.Collections;
using System.Globalization;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.UserData;

/// <summary>
/// Reminders that the device shows while the player is away: full tickets, a gift, a chapter left open. They are planned anew whenever the game
/// goes to the background; one whose time and text have hardly changed stays as it is.
/// </summary>
public sealed partial class NotificationsManager : Component
{
    private const string LogTag = "[NotificationsManager]";
    private const int SecondsPerDay = 86_400;
    private const long DefaultToleranceSeconds = 120;
    private const long DriftToleranceSeconds = 1800;

    private static readonly Color NotificationColor = Color.Parse("#e02890ff");
    private static NotificationsManager? instance;

    private readonly List<NotifiInfo> sendNotifiList = [];

    /// <summary>What this run of the program has planned, by reminder.</summary>
    private readonly Dictionary<int, ScheduledRecord> scheduledRecords = [];
    private BaseNotificationSender sender = new();

    /// <summary>The start-up is over: there is a player to remind.</summary>
    private bool waitForInited;

    /// <summary>The reminders, by the id of their row.</summary>
    public enum NotiType
    {
        FullTickets = 1,
        LeaveGame = 2,
        LoginBouns = 3,
        OnlineDaily = 4,
        ChacpterLeft = 5,
        MonthSign = 6,
        VIPUnsubscribe = 10,
        VIPMonthCardUnRenewed = 11,
        DiamondMonthCardUnRenewed = 12,
        FixDailyNotifi = 101,
        ComeBackStart = 1001,
        ComeBackEnd = 1009,
    }

    public enum ContentType
    {
        Normal,

        /// <summary>One of the three texts.</summary>
        Random,
    }

    private readonly record struct NotifiInfo(int Id, long Seconds, string IntentData, TimeSpan RepeatInterval, bool HasTargetTime);

    /// <param name="TargetEpoch">Seconds since 1970, by the device's clock.</param>
    /// <param name="Fingerprint">Of all that the player would notice.</param>
    private readonly record struct ScheduledRecord(long TargetEpoch, string Fingerprint);

    /// <summary>The player looks at the device's settings.</summary>
    public bool IsRedirecting { get; private set; }

    public static string DefaultChannelName => "Default_Channel";

    /// <summary>Null before the first scene that knows the player.</summary>
    public static NotificationsManager? Instance => instance.Alive() ? instance : instance = Scenes.FindFirst<NotificationsManager>();

    private static UserDataManager Settings => UserDataManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public static string GetChannelName(int id) => DefaultChannelName;

    protected override void OnCreate()
    {
        Object.KeepAcrossScenes();
        instance = this;
        sender = new AndroidNotificationSender();
        StartRoutine(WaitForStartUp());
    }

    private IEnumerator WaitForStartUp()
    {
        while (GameLoading.Instance.Status != ELoadingStatus.End)
            yield return Wait.NextFrame;
        waitForInited = true;
        AnalyticsLastNotification();
    }

    protected override void OnPause(bool paused)
    {
        if (!waitForInited)
            return;
        if (paused)
        {
            if (!OrvaneIAPUtility.Instance.IsDealingIAPs)
                ScheduleNotification();
            return;
        }
        sender.ClearDisplayedNotifications();
        AnalyticsLastNotification();
        IsRedirecting = false;
    }

    /// <summary>The player has changed one of the three switches, or the language.</summary>
    public void OnNotificationSettingChanged()
    {
        if (waitForInited)
            ScheduleNotification();
    }

    public void Test() => ScheduleNotification();

    public void StartRedirecting()
    {
        IsRedirecting = true;
        NotificationHelper.RedirectToSetting();
    }

    public void OnRedirectBack() => IsRedirecting = false;

    /// <summary>Reports which reminder brought the player here, if one did.</summary>
    public void AnalyticsLastNotification()
    {
        var text = "";
        if (Device.LastOpened is { } opened)
        {
            LogUtil.Information("notificationInfo.Notification.Title" + opened.Title);
            LogUtil.Information("notificationInfo.Notification.IntentData" + opened.IntentData);
            text = opened.IntentData.Length > 0 ? opened.IntentData : opened.Title;
        }
        AnalyticsUtility.NoticeResponse(text);
    }

    public void ScheduleNotification()
    {
        if (!Settings.IsNotificationOn)
        {
            CancelAllTrackedNotifications();
            return;
        }
        sendNotifiList.Clear();
        AddOnlineDaily();
        AddLoginBouns();
        AddChacpterLeft();
        AddFullStamina();
        AddLeaveGame();
        AddFixDailyNotifi();
        SendNotifications();
    }

    private void SendNotifications()
    {
        var now = TimeUtil.ToSeconds(Device.Now - DateTime.UnixEpoch);
        var wanted = new HashSet<int>();
        foreach (var info in sendNotifiList.OrderBy(static info => info.Seconds))
        {
            if (info.Seconds <= 0 || Row((NotiType)info.Id) is not { } row || !CheckProfit(row))
                continue;
            wanted.Add(info.Id);
            var fingerprint = string.Create(
                CultureInfo.InvariantCulture, $"{Words(row.Title)}\u0001{info.IntentData}\u0001{(long)info.RepeatInterval.TotalSeconds}");
            var target = now + info.Seconds;
            if (scheduledRecords.TryGetValue(info.Id, out var known) && now < known.TargetEpoch && known.Fingerprint == fingerprint
                && Math.Abs(known.TargetEpoch - target) <= GetTargetTolerance(row, info.HasTargetTime, info.Seconds))
                continue;
            sender.ScheduleTypedNotification(
                info.Id, Words(GetTitle(row)), Words(GetContent(row)), info.Seconds, GetSmallIcon(row), GetLargeIcon(row), info.IntentData,
                NotificationColor, info.RepeatInterval);
            scheduledRecords[info.Id] = new ScheduledRecord(target, fingerprint);
        }
        foreach (var id in scheduledRecords.Keys.Where(id => !wanted.Contains(id)).ToList())
        {
            sender.CancelTypedNotification(id);
            scheduledRecords.Remove(id);
        }
    }

    public void CancelAllTrackedNotifications()
    {
        foreach (var id in scheduledRecords.Keys)
            sender.CancelTypedNotification(id);
        scheduledRecords.Clear();
    }

    /// <summary>At once, outside the plan.</summary>
    public void SendSingleNotificationWithId(int id, long seconds, string intentData, Color color, TimeSpan repeatInterval)
    {
        if (Row((NotiType)id) is { } row && !(seconds < 0 && row.TimeMode == TimeType.GivenTime) && CheckProfit(row))
            sender.SendNotification(
                Words(GetTitle(row)), Words(GetContent(row)), seconds, GetSmallIcon(row), GetLargeIcon(row), intentData, NotificationColor,
                repeatInterval);
    }

    public void SendRepeatNotification(int id, long seconds, TimeSpan repeatInterval, string intentData, Color color)
    {
        if (Row((NotiType)id) is { } row && CheckProfit(row))
            sender.SendRepeatingNotification(
                Words(GetTitle(row)), Words(GetContent(row)), seconds, (long)repeatInterval.TotalMilliseconds, GetSmallIcon(row), GetLargeIcon(row));
    }
}
