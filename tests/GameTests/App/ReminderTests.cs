using Fablet.Engine;
using Quorvel.Config;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class ReminderTests : IDisposable
{
    private readonly LobbyScreen screen = new();
    private readonly HandNotifications device;

    public ReminderTests() => device = screen.World.Notifications;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void EachComesAtItsTimeAndIsPlannedOnce()
    {
        device.Schedule(1, new DeviceNotification("of an earlier run", "", device.Now));
        var manager = new SceneObject("Reminders").Add<NotificationsManager>();
        Assert.Empty(device.Scheduled);

        var player = PlayerDataManager.Instance;
        var data = DataEntityManager.Instance;
        var missing = data.NORMAL_TICKET_GROW_MAX - player.Ticket;
        Assert.True(missing > 0, "The test needs a player without all his tickets.");
        manager.ScheduleNotification();
        // The calendar has a badge and no reminder, and who never logged in before hasn’t stayed away.
        Assert.Equal([10_001, 10_003, 10_004, 10_005, 10_101], device.Scheduled.Keys.Order());
        var tickets = device.Scheduled[10_001];
        Assert.Equal("Your tickets are back", tickets.Title);
        var full = player.NextTicketTime().TotalSeconds + (missing - 1) * data.NORMAL_TICKET_GROW_TIME;
        Assert.InRange((tickets.Due - device.Now).TotalSeconds, full - 2, full + 2);
        // It is noon: the gift waits until ten, the evening comes every day.
        Assert.Equal(new DateTime(2031, 5, 2, 10, 0, 0), device.Scheduled[10_003].Due);
        Assert.Equal((new DateTime(2031, 5, 1, 19, 0, 0), TimeSpan.FromDays(1)), (device.Scheduled[10_101].Due, device.Scheduled[10_101].RepeatInterval));

        var planned = device.Planned;
        device.Now += TimeSpan.FromSeconds(20);
        manager.ScheduleNotification();
        Assert.Equal(planned, device.Planned);

        UserDataManager.Instance.ChangeLanguageCode((int)ELanguageCode.Fr, isRefresh: false);
        manager.ScheduleNotification();
        Assert.Equal("Vos tickets sont revenus", device.Scheduled[10_001].Title);

        // Whoever has taken today's gift hears of tomorrow's.
        player.UpdateCurrentDay();
        player.ClaimDayReward(player.GetCurrentDay());
        foreach (var hour in (int[])[8, 12])
        {
            device.Now = device.Now.Date.AddHours(hour);
            manager.ScheduleNotification();
            Assert.Equal(new DateTime(2031, 5, 2, 10, 0, 0), device.Scheduled[10_003].Due);
        }

        // Claimed gifts and closed switches take their reminders along.
        player.IsDailyLoginRewardClaimed = true;
        UserDataManager.Instance.SwitchChapterUpdateTo(false);
        manager.ScheduleNotification();
        Assert.DoesNotContain(10_003, device.Scheduled.Keys);
        Assert.DoesNotContain(10_005, device.Scheduled.Keys);
        UserDataManager.Instance.SwitchNotificationTo(false);
        manager.ScheduleNotification();
        Assert.Empty(device.Scheduled);
    }

    [Theory]
    [InlineData(TimeType.DelayCur, "04:00:00", 14_400)]
    [InlineData(TimeType.NextTime, "08:00", 72_000)]
    [InlineData(TimeType.NextTime, "13:00", 3600)]
    [InlineData(TimeType.Delay, "23:00:00", 79_200)] // counted from an hour ago
    [InlineData(TimeType.GivenTime, "2031-05-01 11:59:00", -60)]
    [InlineData(TimeType.GivenTime, "2031-05-02", 43_200)]
    [InlineData(TimeType.Now, "08:00", 0)]
    [InlineData(TimeType.NextTime, "soon", 0)]
    [InlineData((TimeType)9, "08:00", 0)]
    public void ATimeIsReadAsItsRowMeansIt(TimeType mode, string time, long seconds) => Assert.Equal(
        seconds, NotificationsManager.GetTime(new EntityNotificationsInfo.Data { TimeMode = mode, NotifiTime = time }, device.Now.AddHours(-1)));
}
