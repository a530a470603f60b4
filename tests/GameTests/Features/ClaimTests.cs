using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests.Features;

/// <summary>
/// The server has paid, but the device doesn't know: it was switched off between the tap and the answer, or another device took the gift.
/// The player may tap again, and is not paid again.
/// </summary>
public sealed class ClaimTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static int Worth => Player.GetItemCount(Item.Diamond) * 10_000 + Player.GetItemCount(Item.Ticket) * 1_000_000 + Player.GetItemCount(Item.Coin);

    public void Dispose() => screen.Dispose();

    [Fact]
    public void ADayOfTheCalendar() => PaysOnce(Calendar, static () => Player._calendarEventDatas.Clear(), static () => Player.GetClaimedDays().Count == 1);

    [Fact]
    public void TimeInTheGame() => PaysOnce(static () => Load<UIPopOnlineTimeReward>("Gift1"),
        static () => (Player.OnlineTimeRewardRecord, Player.TargetEnableCount) = (0, 0), static () => Player.OnlineTimeRewardRecord == 1);

    [Fact]
    public void TheFirstDays() => PaysOnce(static () => Load<UIPopNewHandDayReward>("Claim"),
        static () => Player.FirstSevenDaysRewardClaimedDay = 0, static () => Player.FirstSevenDaysRewardClaimedDay == 1);

    [Fact]
    public void ATask() => PaysOnce(static () =>
    {
        TaskManager.Instance.RefreshTask();
        var row = DataEntityManager.Instance.GetDailyTaskInfoList().Values.First();
        for (var i = 0; i <= row.Times; i++)
            TaskManager.Instance.TriggerTask(row.TaskType, TaskForm.Daily);
        return null;
    }, static () => Player.DailyTaskDict.Clear(), static () => Player.DailyTaskDict.Values.Any(static task => task.CurrentStatus == global::Server.Models.Data.TaskStatus.Completed));

    [Fact]
    public void LevelsOfThePass()
    {
        var now = TimeUtil.MilliTimestamp;
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = OfferTests.SeasonOfToday, StartTime = now - 86_400_000, EndTime = now + 86_400_000, BonusPlan = 1 });
        Player.RefreshNewReadingRewardActive();
        Player.UpgradeReadingRewardLevel(0, 5);
        PaysOnce(static () =>
        {
            UISubviewReadingReward.OpenAsPopup();
            return Scenes.FindFirst<UISubviewReadingReward>()!.Object.FindDeep("Claim");
        }, static () => Player.UpdateLicenseRewards(1, 0), static () => Player.ReadingRewardFreeLicenseRewards == 5);
    }

    [Fact]
    public void AGiftForOpenedBoxes()
    {
        screen.World.Device.Elapsed += 14 * 86_400_000L;
        Assert.True(ActivitiesManager.Instance.IsSecretBoxActive());
        Player.AddSecretBoxOpenBoxCount();
        PaysOnce(() => FirstGift<UIPopSecretBox, UISecretBoxProgressCell>(), static () => Player.SecretBoxEvent.ProgressRewardClaimedList!.Clear(),
            static () => Player.SecretBoxEvent.ProgressRewardClaimedList is [0]);
    }

    [Fact]
    public void AGiftForAPicture()
    {
        ActivitiesManager.Instance.CheckPuzzleEventState();
        Player.SaveNewPuzzleData("Lighthouse");
        Player.SetPuzzleCompleteData("Lighthouse", [1, 2, 3, 4, 5, 6, 7, 8, 9], 9, 1, 9, true);
        PaysOnce(() => FirstGift<UIPopPuzzleMain, UIPuzzleProgressPointCell>(), static () => Player.PuzzleEvent.RewardClaimedState!.Clear(),
            static () => Player.PuzzleEvent.RewardClaimedState?.GetValueOrDefault(0) == true);
    }

    [Fact]
    public void WithoutAConnectionAGiftStaysWhereItIs()
    {
        Player.UpdateCurrentDay();
        var before = Worth;
        GameServerAddress.Current = "http://127.0.0.1:1";
        var day = Calendar()!;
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

    private static SceneObject? Calendar()
    {
        var view = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
        view.InitView();
        view.Open();
        return view.Object.GetAllInChildren<CalendarDayItem>()[Player.GetCurrentDay() - 1].Object;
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

    /// <param name="open">Answers what to tap.</param>
    private void PaysOnce(Func<SceneObject?> open, Action forget, Func<bool> isRecorded)
    {
        Player.UpdateCurrentDay();
        Player.TotalLoginDays = 1;
        var before = Worth;
        Take();
        var paid = Worth;
        Assert.True(paid > before);
        forget();
        Assert.False(isRecorded());
        Take();
        Assert.Equal(paid, Worth);

        void Take()
        {
            var target = open();
            screen.Run(0.5f);
            for (var taps = 0; taps < 2 && target.Alive(); taps++)
                screen.Tap(target);
            screen.Run(0.5f);
            Assert.True(isRecorded());
            WindowManager.Instance!.DestroyAllWindow();
            screen.Run(0.1f);
        }
    }
}
