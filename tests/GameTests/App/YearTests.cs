using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.TaskSystem;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Fablet.GameTests;

/// <summary>A player who comes every day, at a clock that the test moves.</summary>
public sealed class YearTests
{
    private const int DaysOfASeason = 28, Restarts = 9;

    /// <summary>The game looks every five seconds, and no frame counts for more than a tenth.</summary>
    private const int FramesUntilADateIsSeen = 52;

    /// <summary>The evening of a Wednesday, before a leap year.</summary>
    private static readonly DateTimeOffset Start = new(2031, 12, 31, 23, 0, 0, TimeSpan.Zero);

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>Days, weeks, months and seasons turn over when they should, and once: he looks in after midnight and again in the evening.</summary>
    [Fact]
    public void EveryDayBringsItsOwnOnce() => Live(days: 65);

    [Fact(Explicit = true)]
    public void SoDoesEveryDayOfAYear() => Live(days: 366);

    /// <summary>The clock was a year ahead, and is right again: the day's gifts and an offer are there, and none waits for a year.</summary>
    [Fact]
    public void AClockThatWasAheadKeepsNobodyWaiting()
    {
        var clock = new DeviceClock(Start);
        using var game = new GameRun(clock: clock);
        clock.Device = game.World.Device;
        foreach (var day in (int[])[0, 366, 1])
        {
            ComeOn(game, day);
            Assert.NotNull(PackageManager.Instance.GetRecommendPackage(isShowed: true));
            Player.SetLatestPaidTime();
        }
        Assert.Equal(Start.UtcDateTime.Date.AddDays(1), Player.GetCurrentDate());
        Assert.InRange(ActivitiesManager.Instance.GetReturnRewardLeftTime(), 1, DataEntityManager.Instance.GetKVInt("ReturnRewardsLastDays") * TimeUtil.SecondsPerDay);
    }

    /// <summary>Friends can be invited from the second day on. A first start of all that was a year ahead doesn't put this off.</summary>
    [Fact]
    public void WhoBeganAheadInvitesFriendsAsSoonAsOthers()
    {
        using var game = new GameRun();
        foreach (var day in (int[])[366, 0, 2])
            ComeOn(game, day);
        Assert.True(InviteFriendsManager.Instance.CouldOpenInviteFriendsView());
        // If that date was right and the clock behind since then, a friend's code can still be entered in the first week.
        ComeOn(game, 367);
        Assert.True(InviteFriendsManager.Instance.CouldEnterInvitationCode());
    }

    private static void Live(int days)
    {
        var clock = new DeviceClock(Start);
        using var game = new GameRun(clock: clock);
        clock.Device = game.World.Device;
        game.Reader.Enabled = false;
        Look(game);
        var (diamonds, firstSeason, season, level) = (Player.Diamond, Player.ReadingRewardId, Player.ReadingRewardId, 0);
        // What a day's chapter and a week's second day pay is the tables' affair, but it stays the same.
        int aDay = 0, aWeek = 0;
        for (var day = 1; day <= days; day++)
        {
            var date = Start.UtcDateTime.Date.AddDays(day);
            MoveTo(game, date.AddMinutes(1));
            if (day % Restarts == 0)
            {
                game.Restart();
                game.Reader.Enabled = false;
            }
            Look(game);

            Assert.Equal((date, day + 1, 1, 0, false, 0), (date, Player.TotalLoginDays, Player.DailyLoginTimes, Player.DailyWatchAdCount, Player.IsDailyLoginRewardClaimed, Player.OnlineTimeRewardRecord));
            Assert.Equal((date, TaskStatus.Ongoing), (date, Player.GetDailyTaskDict(1)!.CurrentStatus));
            // The second day of a week pays: the first one here, and then every Monday.
            if (day == 1 || date.DayOfWeek == DayOfWeek.Monday)
                diamonds += aWeek = day == 1 ? Player.Diamond - diamonds : aWeek;
            Assert.Equal((date, diamonds, 5), (date, Player.Diamond, Player.Ticket));
            Player.CheckNew();
            Assert.Equal(Enumerable.Range(1, date.Day - 1), Player.GetClaimedDays());
            if (season != Player.ReadingRewardId)
                (season, level) = (season + 1, 0);
            Assert.Equal((date, season, level, true), (date, Player.ReadingRewardId, Player.ReadingRewardLevel, Player.IsInReadingRewardDuration()));

            Player.AddWatchAdCount();
            Player.IsDailyLoginRewardClaimed = true;
            Player.OnlineTimeRewardRecord = 1;
            Player.ClaimDayReward(date.Day);
            Player.UpgradeReadingRewardLevel(0, 1);
            level++;
            TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
            Player.CostTicket(3, true, null, null, ItemUseSource.use_main_chapter);
            game.ReadUntil(static () => RequestManager.Instance.PendingCount == 0);
            if (day == 1)
                aDay = Player.Diamond - diamonds;
            diamonds += aDay;
            MoveTo(game, date.AddHours(23));
            Look(game, frames: 3);
            Assert.Equal((date, day + 1, 1, true, 1), (date, Player.TotalLoginDays, Player.DailyWatchAdCount, Player.IsDailyLoginRewardClaimed, Player.OnlineTimeRewardRecord));
            Assert.Equal((date, diamonds, 5, TaskStatus.Completed), (date, Player.Diamond, Player.Ticket, Player.GetDailyTaskDict(1)!.CurrentStatus));
        }
        Assert.True(aDay > 0 && aWeek > 0);
        Assert.InRange(season, firstSeason + days / DaysOfASeason - 1, firstSeason + days / DaysOfASeason);
    }

    /// <summary>Starts the game on that day, counted from its first one.</summary>
    private static void ComeOn(GameRun game, int day)
    {
        game.World.Device.Elapsed = 1000 + day * TimeUtil.MillisPerDay;
        game.Restart();
        game.Reader.Enabled = false;
        Look(game);
    }

    private static void MoveTo(GameRun game, DateTime time) => game.World.Device.Elapsed += (long)(time - TimeUtil.UtcNow).TotalMilliseconds;

    /// <summary>Comes into the lobby, as from a story.</summary>
    private static void Look(GameRun game, int frames = FramesUntilADateIsSeen)
    {
        game.ReadUntil(static () => GameRun.IsInLobby);
        TamberEventManager.Raise(new ReturnMainViewEvent());
        for (var frame = 0; frame < frames; frame++)
            game.World.Host.Step(1);
        game.ReadUntil(static () => RequestManager.Instance.PendingCount == 0);
        WindowManager.Instance!.DestroyAllWindow();
    }
}
