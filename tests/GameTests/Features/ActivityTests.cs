using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.TaskSystem;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class ActivityTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void ACardCountsDownAndGoesWithItsActivity()
    {
        Run(10);
        var cards = Cards();
        screen.Run(0.5f);
        screen.Save("events");
        var card = cards.GetInChildren<UIEventKeyFree>()!;
        Assert.Equal("00:00:10", card.Object.FindDeep("Time")!.Get<Label>()!.Text[^8..]);
        screen.World.Device.Elapsed += 8_000;
        screen.Run(1.1f);
        Assert.True(card.Object.ActiveSelf);
        screen.World.Device.Elapsed += 3_000;
        screen.Run(1.1f);
        Assert.False(card.Object.ActiveSelf);
        Assert.False(Activities.IsInKeyFreeActivity("S001"));
    }

    [Fact]
    public void ReadingFillsTheBankToItsBrimAndCoinsThatAreLeftArePaidOut()
    {
        Run(100);
        Activities.CheckPiggyBankState(false);
        Activities.CheckPuzzleEventState();
        for (var i = 0; i < 5; i++)
            Activities.TriggeActivityTask(ActivityTaskTriggerType.FinishChapter, null);
        Assert.Equal((1000, 10, 150), (Player.PiggyBankScore, Activities.ExchangeScoreToDiamond(), Player.PuzzleCoin));

        screen.World.Device.Elapsed += 200_000;
        Assert.False(Activities.IsPiggyBankActive());
        Activities.CheckPuzzleEventState();
        var mail = Assert.Single(Player.JigsawPuzzleFakeMail!);
        Assert.Equal((2, 0), (mail.Diamond, Player.PuzzleCoin));
        Activities.CheckPuzzleEventState();
        Assert.Single(Player.JigsawPuzzleFakeMail!);
    }

    [Theory]
    [InlineData("b", true)]
    [InlineData("of nobody", false)]
    public void OnlyABankThatIsKnownCountsAsSold(string id, bool isKnown)
    {
        Run(100);
        Activities.CheckPiggyBankState(false);
        var isSold = false;
        TamberEventManager.EventDelegate<PurchasePiggyBankSuccessEvent> hear = _ => isSold = true;
        TamberEventManager.AddListener(hear);
        Activities.PurchasePiggyBankSuccessCallBack(id);
        TamberEventManager.RemoveListener(hear);
        Assert.Equal((isKnown, isKnown), (isSold, Player.IsPiggyBankExchanged));
    }

    /// <summary>Puzzle coins came for the same answer each time the story began again.</summary>
    [Fact]
    public void AnAnswerPaysOnceHoweverOftenTheStoryIsBegun()
    {
        Run(100);
        Activities.CheckPuzzleEventState();
        DataEntityManager.Instance.ActivityTasks.Add(new() { TaskID = 2, TaskTrigger = (int)ActivityTaskTriggerType.ChoiceFreeOption, Count = 2 });
        var story = StoryDirector.Instance.SDM;
        for (var reading = 1; reading <= 3; reading++)
        {
            story.InitCurStoryChapter("S001", 1);
            // One that only a replay has answered is still to be answered.
            story.TakeOption("gate", "A");
            foreach (var tag in (string[])["door", "gate"])
            {
                story.UpdateTasks(new LineOption { ChoiceLetter = "A" }, tag, null);
                story.SetOption(tag, "A");
            }
            Assert.Equal(4, Player.PuzzleCoin);
            Player.RestartStory("S001");
        }
    }

    /// <summary>Nobody waits for its gift, which comes when the player looks at the tasks.</summary>
    [Fact]
    public void ATaskDoneWithoutAConnectionOpensNoWindow()
    {
        TaskManager.Instance.RefreshTask();
        var diamonds = Player.Diamond;
        using (TestServer.LoseCalls())
        {
            TaskManager.Instance.TriggerTask(new FinishChapterTaskEvent(StoryPublisher.Default));
            screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
            screen.Run(0.5f);
        }
        Assert.Null(WindowManager.Instance!.Popup);
        ResourcesAssetHelper.LoadGameObject("UI/Basic/Views/UIPageEventView", UIChiefDirector.Instance!.bottomCanvas.SafeRoot)!.Get<UIPageEventsView>()!.InitView();
        screen.Run(0.5f);
        screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        Assert.True(Player.Diamond > diamonds);
    }

    [Fact]
    public void ThePageShowsTasksAndWhatRunsNow()
    {
        Run(3600);
        Player.UpdateCurrentDay();
        TaskManager.Instance.RefreshTask();
        Player.InitReturnRewards();
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1, EndTime = TimeUtil.MilliTimestamp + 3 * 86_400_000 + 1000 });
        var page = ResourcesAssetHelper.LoadGameObject("UI/Basic/Views/UIPageEventView", UIChiefDirector.Instance!.bottomCanvas.SafeRoot)!;
        var view = page.Get<UIPageEventsView>()!;
        view.InitView();
        screen.Run(1);
        screen.Save("page_tasks");
        Assert.True(page.FindDeep("Daily")!.ActiveInHierarchy);
        screen.Tap(page.FindDeep("EventsTab")!);
        screen.Run(1.5f);
        screen.Save("page_events");
        Assert.Superset(new HashSet<string> { "UIEventKeyFree", "UIEventPiggyBank", "UIEventJigsawPuzzle" },
            page.GetAllInChildren<UIActivityCard>().Select(static card => card.GetType().Name).ToHashSet());

        Assert.Equal("3 days", page.GetInChildren<UIEventReadingReward>()!.Object.FindDeep("Time")!.Get<Label>()!.Text);

        // A swipe that begins on a card belongs to the page, and in a small window it may be as small. The next tab starts at its top,
        // however steep the swipe was.
        Screen.Resize(540, 960);
        screen.Run(0.1f);
        var card = page.GetInChildren<UIEventKeyFree>()!.Object;
        var from = card.Box.ToScreen(card.Box.Area.Center);
        screen.World.Host.Drag(from, from + new System.Numerics.Vector2(-150, 75));
        screen.Run(1);
        Assert.True(page.FindDeep("Daily")!.ActiveInHierarchy);
        Assert.Equal(1, page.GetInChildren<UIEventScrollView>()!.VerticalPosition);
        page.Destroy();
    }

    [Fact]
    public void WhateverTheDaySomethingRuns()
    {
        var tables = DataEntityManager.Instance;
        List<(string Start, string End)> rounds =
        [
            .. tables.ActivityPiggyBank.Select(static row => (row.StartTime, row.EndTime)), .. tables.ActivitySignInSevenDays.Select(static row => (row.StartTime, row.EndTime)),
            .. tables.ActivityPuzzle.Select(static row => (row.StartTime, row.EndTime)), .. tables.ActivityLimitedProgressPack.Select(static row => (row.StartTime, row.EndTime)),
            .. tables.ActivityLimitedPack.Select(static row => (row.StartTime, row.EndTime)), .. tables.ActivitySecretBox.Select(static row => (row.StartTime, row.EndTime)),
        ];
        for (var day = new DateTime(2026, 12, 1); day.Year < 2036; day = day.AddDays(1))
        {
            var now = day.ToString("yyyyMMdd120000");
            Assert.True(rounds.Exists(round => string.CompareOrdinal(round.Start, now) <= 0 && string.CompareOrdinal(now, round.End) < 0), now);
        }
    }

    [Theory]
    [InlineData(5, 0)]
    [InlineData(10, 1)]
    [InlineData(39.9f, 1)]
    [InlineData(40, 2)]
    [InlineData(100, 0)]
    public void SurprisesAreDrawnByWeight(float draw, int expected) => Assert.Equal(expected, ActivitiesManager.PickByWeight([10, 30, 60], draw));

    /// <summary>All activities, for so many seconds from now.</summary>
    private static void Run(int seconds)
    {
        var tables = DataEntityManager.Instance;
        string At(int offset) => TimeUtil.UtcNow.ToLocalTime().AddSeconds(offset).ToString("yyyyMMddHHmmss");
        var (start, end) = (At(-10), At(seconds));
        foreach (var list in (System.Collections.IList[])[tables.ActivityKeyFree, tables.ActivityPiggyBank, tables.ActivityPuzzle, tables.ActivityTasks])
            list.Clear();
        tables.ActivityKeyFree.Add(new() { ActivityID = "k", StartTime = start, EndTime = end, Enabled = true, Stories = ["S001"] });
        tables.ActivityPiggyBank.Add(new() { ActivityID = "b", StartTime = start, EndTime = end, Enabled = true, InitialNum = 100, UpperLimit = 1000, ExchangeRatio = 100, TaskID = [1] });
        tables.ActivityPuzzle.Add(new() { ActivityID = "j", StartTime = start, EndTime = end, Enabled = true, TaskID = [2], ToDiamondRate = 100 });
        tables.ActivityTasks.Add(new() { TaskID = 1, TaskTrigger = 3, Count = 400 });
        tables.ActivityTasks.Add(new() { TaskID = 2, TaskTrigger = 3, Count = 30 });
        foreach (var refresh in (Action[])[Activities.RefreshKeyFreeConfig, () => Activities.CheckPiggyBankState(false), Activities.RefreshPuzzleEventConfig])
            refresh();
    }

    private static SceneObject Cards()
    {
        var page = new SceneObject("Cards", UIChiefDirector.Instance!.overlay.SafeRoot);
        page.Box.Stretch();
        var grid = page.Add<GridLayout>();
        (grid.CellSize, grid.Spacing, grid.Columns, grid.Padding) = (new(486, 250), new(28, 28), 2, new(40, 60, 40, 0));
        foreach (var name in (string[])["UIEventPiggyBank", "UIEventJigsawPuzzle", "UIEventKeyFree", "UIEventWatchAd", "UIEventDailyCheckIn", "UIEventNotification",
            "UIEventVIPSubscription", "UIEventDiamondCard", "UIEventInviteFriends", "UIEventFBLoginFollowUs", "UIEventBindEmail"])
            ResourcesAssetHelper.LoadGameObject("UI/Basic/Prefab/Events/" + name, page);
        return page;
    }
}
