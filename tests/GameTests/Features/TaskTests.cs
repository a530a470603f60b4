using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.TaskSystem;
using Quorvel.UI;
using Quorvel.UserData;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Fablet.GameTests;

/// <summary>Tasks over days and weeks, with a clock that the test moves. Thursday, 1 May 2031 is the first day.</summary>
public sealed class TaskTests : IDisposable
{
    private static readonly DateTime FirstDay = new(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc);
    private readonly GameWorld world = new();

    public TaskTests()
    {
        GameWorld.LogIn();
        ResourcesAsset.Source = (type, path) => path switch
        {
            "Config/Task/Task_Daily" => Table(
                new EntityTask.Data { ID = 1, Times = 2, TaskType = 1, ItemList = [2], ItemCount = [7] },
                new EntityTask.Data { ID = 14, Times = 1, TaskType = 14, Once = true, ItemList = [3], ItemCount = [5] },
                new EntityTask.Data { ID = 3, TaskType = 3, ItemList = [3], ItemCount = [4] }),
            "Config/Task/Task_Weekly" => Table(new EntityTask.Data { ID = 2001, Times = 2, TaskType = 1, ItemList = [1], ItemCount = [1] }),
            _ => GameWorld.EmptySettings(type, path),
        };
        DataEntityManager.Instance.Reload();
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => world.Dispose();

    [Fact]
    public void ATaskPaysOnceADay()
    {
        LookAt(0);
        for (var i = 0; i < 4; i++)
            Read();
        Assert.Equal(7, Player.Diamond);
        Assert.Equal(TaskStatus.Completed, Player.GetDailyTaskDict(1)!.CurrentStatus);

        LookAt(0.4);
        Read();
        Assert.Equal(7, Player.Diamond);

        LookAt(1);
        Read();
        Assert.Equal(7, Player.Diamond);
        Read();
        Assert.Equal(14, Player.Diamond);
    }

    [Fact]
    public void ATaskThatAsksForNothingPaysForTheFirstThing()
    {
        LookAt(0);
        Assert.Equal(0, Player.GetItemCount(Item.Coin));
        for (var i = 0; i < 2; i++)
        {
            TaskManager.Instance.TriggerTask(new ChoiceOptionTaskEvent(ChooseType.Free));
            world.Host.Run(0.1f);
        }
        Assert.Equal((4, TaskStatus.Completed), (Player.GetItemCount(Item.Coin), Player.GetDailyTaskDict(3)!.CurrentStatus));
    }

    [Fact]
    public void ARewardDueAtMidnightCountsForItsDayOnly()
    {
        LookAt(0);
        Read();
        MoveTo(FirstDay.Date.AddDays(1).AddMilliseconds(-50));
        TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
        // The day turns over before the answer comes.
        MoveTo(FirstDay.Date.AddDays(1));
        TaskManager.Instance.RefreshTask();
        world.Host.Run(0.1f);
        Assert.Equal(7, Player.Diamond);
        var today = Player.GetDailyTaskDict(1)!;
        Assert.Equal((TaskStatus.Ongoing, 0), (today.CurrentStatus, today.FinishedCount));
    }

    [Fact]
    public void WeeksBeginOnSundayAndWhatIsDoneOnceStaysDone()
    {
        LookAt(0);
        TaskManager.Instance.TriggerTask(new LoginRewardsTaskEvent());
        LookAt(1);
        Assert.Equal(1, Player.GetItemCount(Item.Ticket));
        Assert.Equal(TaskStatus.Completed, Player.GetDailyTaskDict(14)!.CurrentStatus);
        // Saturday, then Sunday.
        LookAt(2);
        Assert.Equal(TaskStatus.Completed, Player.GetWeeklyTaskDict(2001)!.CurrentStatus);
        LookAt(3);
        Assert.Equal((TaskStatus.Ongoing, 1), (Player.GetWeeklyTaskDict(2001)!.CurrentStatus, Player.GetWeeklyTaskDict(2001)!.FinishedCount));
        LookAt(4);
        Assert.Equal(2, Player.GetItemCount(Item.Ticket));
    }

    [Fact]
    public void ARewardThatComesAWeekLateCostsNoDay()
    {
        LookAt(0);
        GameServerAddress.Current = "http://127.0.0.1:1";
        LookAt(1);
        world.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        Assert.Equal((0, TaskStatus.Ongoing), (Player.GetItemCount(Item.Ticket), Player.GetWeeklyTaskDict(2001)!.CurrentStatus));
        GameServerAddress.Current = null;
        LookAt(3);
        Assert.Equal((1, 1), (Player.GetItemCount(Item.Ticket), Player.GetWeeklyTaskDict(2001)!.FinishedCount));
    }

    /// <summary>For one look at the tasks. Half of the day's chapters are read, and it is the week's first visit.</summary>
    [Theory]
    [InlineData(40)]
    [InlineData(-40)]
    public void AWrongClockCostsNoProgress(int daysAway)
    {
        LookAt(0);
        Read();
        LookAt(daysAway);
        Assert.Equal((0, 1), (Player.GetDailyTaskDict(1)!.FinishedCount, Player.GetWeeklyTaskDict(2001)!.FinishedCount));
        LookAt(0.1);
        Assert.Equal((1, 1), (Player.GetDailyTaskDict(1)!.FinishedCount, Player.GetWeeklyTaskDict(2001)!.FinishedCount));
        Read();
        LookAt(daysAway);
        LookAt(1);
        Assert.Equal((7, 1), (Player.Diamond, Player.GetItemCount(Item.Ticket)));
        Assert.Equal(0, Player.GetDailyTaskDict(1)!.FinishedCount);
    }

    /// <summary>Completed while the server is away, and the clock is wrong for a while.</summary>
    [Fact]
    public void WhatIsDueUnderTwoClocksIsPaidOnce()
    {
        LookAt(0);
        GameServerAddress.Current = "http://127.0.0.1:1";
        Read();
        Read();
        world.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        LookAt(40);
        world.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        GameServerAddress.Current = null;
        foreach (var day in (double[])[40.1, 0.1, 0.2, 40.2, 40.3])
            LookAt(day);
        Assert.Equal(7, Player.Diamond);
    }

    /// <summary>The week counts the stories that were read.</summary>
    [Fact]
    public void AWrongClockForgetsNoStoryOfTheWeek()
    {
        LookAt(0);
        Player.CheckChapterStoryCodeHasRead("S001");
        LookAt(40);
        Assert.False(Player.CheckChapterStoryCodeHasRead("S002"));
        LookAt(0.1);
        Assert.Equal((true, false), (Player.CheckChapterStoryCodeHasRead("S001"), Player.CheckChapterStoryCodeHasRead("S002")));
    }

    /// <summary>Whoever reads on isn't held up.</summary>
    [Fact]
    public void ACompletedTaskLocksNothing()
    {
        LookAt(0);
        var locks = 0;
        TamberEventManager.AddListener<FullScreenLockEvent>(_ => locks++);
        Read();
        Read();
        Assert.Equal((7, 0), (Player.Diamond, locks));
    }

    [Fact]
    public void ADayTurnsOverWhereNothingShowsTheTasks()
    {
        LookAt(0);
        LoginTimeManager.Instance.Touch();
        world.Host.Run(6);
        Read();
        Read();
        MoveTo(FirstDay.AddDays(1));
        world.Host.Run(6);
        var today = Player.GetDailyTaskDict(1)!;
        Assert.Equal((TaskStatus.Ongoing, 0), (today.CurrentStatus, today.FinishedCount));
    }

    private static EntityTask Table(params EntityTask.Data[] rows)
    {
        var table = new EntityTask();
        foreach (var row in rows)
        {
            row.Enabled = true;
            table.DataList.Add(row);
        }
        return table;
    }

    private void MoveTo(DateTime time) => world.Device.Elapsed += (long)(time - TimeUtil.UtcNow).TotalMilliseconds;

    private void LookAt(double day)
    {
        MoveTo(FirstDay.AddDays(day));
        TaskManager.Instance.RefreshTask();
        world.Host.Run(0.1f);
    }

    private void Read()
    {
        TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
        world.Host.Run(0.1f);
    }
}
