using System.Globalization;
using Quorvel;
using Quorvel.CoreUtil;

// Which reminders there are, and what their rows mean.
public sealed partial class NotificationsManager
{
    private static EntityNotificationsInfo.Data? Row(NotiType type) => DataEntityManager.Instance.GetNotificationData((int)type);

    private static INotificationCenter Device => NotificationCenter.Current;

    private static string Words(string id) => DataEntityManager.Instance.TranslateText(id);

    private void AddNotification(EntityNotificationsInfo.Data row, long seconds, TimeSpan repeatInterval = default, bool hasTargetTime = false) =>
        sendNotifiList.Add(new NotifiInfo(row.ID, seconds, row.ID.ToString(CultureInfo.InvariantCulture), repeatInterval, hasTargetTime));

    private void AddOnlineDaily()
    {
        var times = OnlineTimeManager.Instance;
        if (Row(NotiType.OnlineDaily) is not { } row || times.IsAllRewardClaimed())
            return;
        DateTime? target = times.IsAllEnabledClaimed() ? Device.Now.AddMilliseconds(times.NextRewardMillSeconds()) : null;
        AddNotification(row, GetTime(row, target), hasTargetTime: target is not null);
    }

    private void AddLoginBouns()
    {
        if (Row(NotiType.LoginBouns) is not { } row || Player.IsDailyLoginRewardClaimed)
            return;
        var seconds = GetTime(row, null);
        // Whoever has taken today's from the calendar hears of tomorrow's.
        if (seconds > 0 && Player.GetClaimedDays().Contains(Player.GetCurrentDay()) && TimeUtil.UtcNow.AddSeconds(seconds).Date <= Player.GetCurrentDate())
            seconds += SecondsPerDay;
        AddNotification(row, seconds, GetInterval(row));
    }

    private void AddChacpterLeft()
    {
        if (Row(NotiType.ChacpterLeft) is { } row)
            AddNotification(row, GetTime(row, null));
    }

    private void AddFullStamina()
    {
        var (most, secondsPerTicket) = Player.TicketGrowth;
        var missing = most - Player.Ticket;
        if (Row(NotiType.FullTickets) is { } row && missing > 0)
            AddNotification(row, TimeUtil.ToSeconds(Player.NextTicketTime()) + (missing - 1) * secondsPerTicket);
    }

    private void AddLeaveGame()
    {
        if (Row(NotiType.LeaveGame) is { } row)
            AddNotification(row, GetTime(row, Player.LastLoginTime.ToLocalTime()), GetInterval(row), hasTargetTime: true);
    }

    private void AddFixDailyNotifi()
    {
        if (Row(NotiType.FixDailyNotifi) is { } row)
            AddNotification(row, GetTime(row, null), GetInterval(row));
    }

    /// <summary>Not part of the plan.</summary>
    public void AddMonthSign()
    {
        if (Row(NotiType.MonthSign) is { } row && !Player.GetClaimedDays().Contains(Device.Now.Day))
            AddNotification(row, GetTime(row, null), GetInterval(row));
    }

    public void AddVIPUnsubscribe() { }

    public void AddVIPMonthCardUnRenewed() { }

    public void AddDiamondMonthCardUnRenewed() { }

    /// <summary>Seconds from now; 0 for a row that can't be read.</summary>
    /// <param name="targetTime">By the device's clock.</param>
    public static long GetTime(EntityNotificationsInfo.Data row, DateTime? targetTime)
    {
        if (!Enum.IsDefined(row.TimeMode))
        {
            LogUtil.Error("{0} sheet error : TimeType Error, Data id : {1}", LogTag, row.ID);
            return 0;
        }
        // Tables are written in one way for all devices.
        if (!DateTime.TryParse(row.NotifiTime, CultureInfo.InvariantCulture, DateTimeStyles.NoCurrentDateDefault, out var time))
        {
            LogUtil.Error("{0} sheet error : ParseTime Error, Data id : {1}, Check Format", LogTag, row.ID);
            return 0;
        }
        var now = Device.Now;
        var today = now.Date;
        if (time.Year == 1)
            time = today + time.TimeOfDay;
        var span = time - today;
        return row.TimeMode switch
        {
            TimeType.DelayCur => TimeUtil.ToSeconds(span),
            TimeType.Delay => TimeUtil.ToSeconds(targetTime is { } target ? target + span - now : span),
            TimeType.NextTime or TimeType.Repeat => TimeUtil.ToSeconds(today + span - now) is var seconds && seconds < 0
                ? seconds + SecondsPerDay
                : seconds,
            TimeType.GivenTime => TimeUtil.ToSeconds(time - now),
            _ => 0,
        };
    }

    public static TimeSpan GetInterval(EntityNotificationsInfo.Data row) =>
        row.TimeMode == TimeType.Repeat ? TimeSpan.FromSeconds(row.RepeatTime) : TimeSpan.Zero;

    public static string GetTitle(EntityNotificationsInfo.Data row) => row.Title;

    public static string GetSmallIcon(EntityNotificationsInfo.Data row) => row.SmallIcon;

    public static string GetLargeIcon(EntityNotificationsInfo.Data row) => row.LargeIcon;

    public static string GetContent(EntityNotificationsInfo.Data? row)
    {
        if (row is null)
            return "";
        switch ((ContentType)row.ContentMode)
        {
            case ContentType.Normal:
                return row.Content1;
            case ContentType.Random:
                return Random.Shared.GetItems([row.Content1, row.Content2, row.Content3], 1)[0];
            default:
                LogUtil.Error("{0} sheet error : ContentType Error, Data id : {1}", LogTag, row.ID);
                return row.Content1;
        }
    }

    /// <summary>Whether the player's switches let this reminder through.</summary>
    public static bool CheckProfit(EntityNotificationsInfo.Data row) => Settings.IsNotificationOn && row.NotifiType switch
    {
        0 => Settings.IsNotificationChapterUpdateOn,
        1 => Settings.IsNotificationEventOn,
        2 => true,
        _ => false,
    };

    /// <summary>By how many seconds a reminder may be off before it is planned anew.</summary>
    public static long GetTargetTolerance(EntityNotificationsInfo.Data row, bool hasTargetTime, long delaySeconds)
    {
        var drifts = row.TimeMode == TimeType.DelayCur || (row.TimeMode == TimeType.Delay && !hasTargetTime);
        return Math.Min(drifts ? DriftToleranceSeconds : DefaultToleranceSeconds, Math.Max(30, delaySeconds / 8));
    }

    /// <summary>By the device's clock.</summary>
    public static DateTime GetNotificationActiveTime(long delay) => Device.Now.AddSeconds(Math.Max(delay, 5));
}
