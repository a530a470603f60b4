using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.TaskSystem;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Request;
using TaskStatus = Server.Models.Data.TaskStatus;

namespace Fablet.GameTests;

/// <summary>Whatever happens between a tap and its answer, the server pays each gift once, and who wasn't paid can tap again.</summary>
public sealed class ClaimTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    /// <param name="Prepare">The player has reached it. Comes again on the other device.</param>
    /// <param name="Open">Answers what to tap; null for what comes by itself.</param>
    private sealed record Gift(Action Prepare, Func<SceneObject?> Open, Func<bool> IsTaken);

    private Dictionary<string, Gift> Gifts => new()
    {
        ["a day of the calendar"] = new(static () => { }, static () => Calendar().Object.GetAllInChildren<CalendarDayItem>()[Player.GetCurrentDay() - 1].Object,
            static () => Player.GetClaimedDays().Contains(Player.GetCurrentDay())),
        ["a week of the calendar"] = new(static () =>
        {
            for (var day = 1; day <= 7; day++)
                Player.ClaimDayReward(day);
        }, static () => Calendar().Object.FindDeep("Week1"), static () => Player.GetClaimedWeeks().Count == 1),
        ["an hourly gift"] = new(static () => { }, static () => Load<UIPopOnlineTimeReward>("Gift1"), static () => Player.OnlineTimeRewardRecord == 1),
        ["the day's coins"] = new(static () => { }, static () => Load<UIPopLoginReward>("Take"), static () => Player.IsDailyLoginRewardClaimed),
        ["the first days"] = new(static () => Player.TotalLoginDays = 2, static () => Load<UIPopNewHandDayReward>("Claim"), static () => Player.FirstSevenDaysRewardClaimedDay == 2),
        ["seven days"] = new(SevenDaysRun, static () => Load<UIPopSignInSevenDays>("Claim"), static () => Player.SignInSevenDaysClaimedDays == 1),
        ["a return"] = new(static () =>
        {
            ActivitiesManager.Instance.RefreshReturnRewardDict();
            // Both devices know of the same one.
            (Player.ReturnRewardTriggerTime, Player.ReturnRewardStartedDay) = (TimeUtil.GetSecondsFromEpoch(TimeUtil.UtcNow.Date), Player.TotalLoginDays);
        }, static () => Load<UIPopReturnReward>("Claim"), static () => Player.ReturnRewardClaimedDayCount == 1),
        ["a task"] = new(TaskManager.Instance.RefreshTask, static () =>
        {
            var row = DataEntityManager.Instance.GetDailyTaskInfoList().Values.First();
            for (var i = Player.GetDailyTaskDict(row.ID)!.FinishedCount; i < row.Times; i++)
                TaskManager.Instance.TriggerTask(row.TaskType, TaskForm.Daily);
            TaskManager.Instance.RefreshTask();
            return null;
        }, static () => Player.DailyTaskDict.Values.Any(static task => task.CurrentStatus == TaskStatus.Completed)),
        ["levels of the pass"] = new(static () =>
        {
            var now = TimeUtil.MilliTimestamp;
            Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = OfferTests.SeasonOfToday, StartTime = now - 86_400_000, EndTime = now + 86_400_000, BonusPlan = 1 });
            Player.RefreshNewReadingRewardActive();
            Player.UpgradeReadingRewardLevel(0, 5 - Player.ReadingRewardLevel);
        }, static () =>
        {
            UISubviewReadingReward.OpenAsPopup();
            return Scenes.FindFirst<UISubviewReadingReward>()!.Object.FindDeep("Claim");
        }, static () => Player.ReadingRewardFreeLicenseRewards == 5),
        ["opened boxes"] = new(() =>
        {
            screen.World.Device.Elapsed += 14 * 86_400_000L;
            Assert.True(ActivitiesManager.Instance.IsSecretBoxActive());
            if (Player.SecretBoxEvent.OpenBoxCount == 0)
                Player.AddSecretBoxOpenBoxCount();
        }, FirstGift<UIPopSecretBox, UISecretBoxProgressCell>, static () => Player.SecretBoxEvent.ProgressRewardClaimedList is [0]),
        ["a picture"] = new(static () =>
        {
            ActivitiesManager.Instance.CheckPuzzleEventState();
            Player.SaveNewPuzzleData("Lighthouse");
            Player.SetPuzzleCompleteData("Lighthouse", [1, 2, 3, 4, 5, 6, 7, 8, 9], 9, 1, 9, true);
        }, FirstGift<UIPopPuzzleMain, UIPuzzleProgressPointCell>, static () => Player.PuzzleEvent.RewardClaimedState?.GetValueOrDefault(0) == true),
    };

    public static TheoryData<string> Names =>
    [
        "a day of the calendar", "a week of the calendar", "an hourly gift", "the day's coins", "the first days", "seven days", "a return", "a task",
        "levels of the pass", "opened boxes", "a picture",
    ];

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static long Worth => Player.GetItemCount(Item.Diamond) * 1_000_000L + Player.GetItemCount(Item.Ticket) * 100_000_000L + Player.GetItemCount(Item.Coin);

    public void Dispose() => screen.Dispose();

    [Theory, MemberData(nameof(Names))]
    public void KilledBetweenTheTapAndTheAnswer(string name) => PaysOnce(Gifts[name], isKilled: true);

    [Theory, MemberData(nameof(Names))]
    public void TakenOnAnotherDevice(string name) => PaysOnce(Gifts[name], isKilled: false);

    [Theory, MemberData(nameof(Names))]
    public void RefusedItStaysAndThePlayerHearsOfIt(string name)
    {
        var gift = Gifts[name];
        // Nobody can have more than this.
        SetBalances(int.MaxValue);
        Begin(gift);
        Take(gift);
        Assert.False(gift.IsTaken());
        screen.Save("refused_" + name.Replace(' ', '_'));
        Assert.NotNull(Scenes.FindFirst<UIPopCommonTip>());
        WindowManager.Instance!.DestroyAllWindow();
        screen.Run(0.1f);

        SetBalances(10);
        var before = Worth;
        Take(gift);
        Assert.True(gift.IsTaken());
        Assert.True(Worth > before);
    }

    /// <summary>The program ends so many frames after the tap on a paid option, and the reader then takes another one.</summary>
    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(60)]
    public void WhatWasPaidInAStoryIsTheReadersAlsoAfterACrash(int frames)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 90 + frames, AssetModule = new AssetModule { Diamond = 20 } });
        StoryDirector.Instance.SDM.InitCurStoryChapter("S001", 1);
        // The server has to know them.
        Ask(Player.RequestUpdateCoin);
        Player.SaveLocal();
        LocalStorage.Flush();
        Player.SpendDecentHatInStory(12, "S001", 1, "Choice_way", "A", false, static _ => StoryDirector.Instance.SDM.SetOption("Choice_way", "A"), null);
        for (var i = 0; i < frames; i++)
            screen.World.Host.Step();
        var left = Path.Combine(screen.World.Folder, "left");
        using (TestServer.LoseCalls())
        {
            screen.Leave(left);
            screen.StartAgain(left);
        }

        StoryDirector.Instance.SDM.InitCurStoryChapter("S001", 1);
        screen.World.Run(Player.RecallPaidOptions("S001"));
        Ask(Player.RequestUpdateCoin);
        var isOwned = StoryDirector.Instance.SDM.IsOptionsChosenBefore("Choice_way", "A");
        Assert.Equal((isOwned ? 8 : 20, false), (Player.Diamond, RequestManager.Instance.MayBeDone<RqStoryDiamondCostModel>()));
        Assert.Equal(frames > 0, isOwned);

        void Ask(Action<int, Action<int>?, Action?, bool> request)
        {
            var isAnswered = false;
            request(0, _ => isAnswered = true, null, false);
            screen.World.WaitUntil(() => isAnswered);
        }
    }

    [Fact]
    public void WhatIsntMoneyComesWithTheAnswerAndOnce()
    {
        var answers = new List<bool>();
        GameServerAddress.Current = "http://127.0.0.1:1";
        Give();
        screen.World.WaitUntil(() => answers.Count == 1);
        Assert.Equal((false, 0, false), (answers[0], Player.PuzzleCoin, Player.OwnedAvatarList.Contains(9)));
        GameServerAddress.Current = null;
        Give();
        Give();
        screen.World.WaitUntil(() => answers.Count == 3);
        Assert.Equal((5, 1), (Player.PuzzleCoin, Player.OwnedAvatarList.Count(static picture => picture == 9)));

        void Give() => Player.AddItems([new(Item.JigsawCoin, 5), new(Item.Avatar, 9)], true, "a piece", (_, _, _) => answers.Add(true), () => answers.Add(false), ItemSource.res_jigsaw_piece, -1);
    }

    [Fact]
    public void WithoutAConnectionAGiftStaysWhereItIs()
    {
        Player.UpdateCurrentDay();
        var before = Worth;
        GameServerAddress.Current = "http://127.0.0.1:1";
        var day = Gifts["a day of the calendar"].Open()!;
        screen.Run(0.5f);
        screen.Tap(day);
        screen.World.WaitUntil(static () => Scenes.FindFirst<WarningDialog>() is not null);
        screen.Run(0.5f);
        screen.Save("no_connection");
        Assert.Empty(Player.GetClaimedDays());
        screen.Tap(Scenes.FindFirst<WarningDialog>()!.Object.FindDeep("SingleOk")!);
        screen.Run(0.5f);
        GameServerAddress.Current = null;
        screen.Tap(day);
        screen.Run(0.5f);
        Assert.Single(Player.GetClaimedDays());
        Assert.True(Worth > before);
    }

    private static void SetBalances(int each)
    {
        var purse = Player.ConvertToSimple().AssetModule!;
        (purse.Diamond, purse.Ticket, purse.Coin) = (each, each, each);
        // The server hears of it with the next call.
        GameServerAddress.Current = null;
    }

    private static UIPopCalendarReward Calendar()
    {
        var view = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
        view.InitView();
        view.Open();
        return view;
    }

    private static SceneObject? Load<T>(string button) where T : UIBaseAnimationView
    {
        var view = WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!;
        view.Open();
        return view.Object.FindDeep(button);
    }

    private SceneObject? FirstGift<TView, TCell>() where TView : UIBaseAnimationView where TCell : Component
    {
        Load<TView>("");
        screen.Run(0.1f);
        return Scenes.FindFirst<TCell>()?.Object.FindDeep("Gift");
    }

    private static void SevenDaysRun()
    {
        var rows = DataEntityManager.Instance.ActivitySignInSevenDays;
        rows.Clear();
        rows.Add(new() { ActivityID = "s", Enabled = true, StartTime = "20310401000000", EndTime = "20310601000000", ItemDay1 = [3, 6], CountDay1 = [20, 5] });
        ActivitiesManager.Instance.RefreshSignInSevenDaysConfig();
    }

    /// <param name="isKilled">The device has what it had before the tap; another one has nothing.</param>
    private void PaysOnce(Gift gift, bool isKilled)
    {
        Begin(gift);
        Player.SaveLocal();
        screen.Run(1.2f);
        var left = Path.Combine(screen.World.Folder, "left");
        screen.Leave(left);
        var before = Worth;
        Take(gift);
        var paid = Worth;
        Assert.True(gift.IsTaken());
        Assert.True(paid > before);

        screen.StartAgain(isKilled ? left : Path.Combine(screen.World.Folder, "other"));
        Begin(gift);
        Assert.False(gift.IsTaken());
        Take(gift);
        Assert.True(gift.IsTaken());
        Assert.Equal(paid, Worth);
    }

    private static void Begin(Gift gift)
    {
        Player.UpdateCurrentDay();
        gift.Prepare();
    }

    private void Take(Gift gift)
    {
        var target = gift.Open();
        screen.Run(0.5f);
        // Twice, as impatient people do.
        for (var taps = 0; taps < 2 && target.Alive(); taps++)
            screen.Tap(target);
        screen.Run(0.5f);
        if (gift.IsTaken())
            WindowManager.Instance!.DestroyAllWindow();
        screen.Run(0.1f);
    }
}
