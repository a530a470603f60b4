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

/// <summary>Each event from before its first second until its last one passes while its popup is open. The pictures tell the rest.</summary>
public sealed class EventStateTests : IDisposable
{
    private const int Wait = 60, Length = 3 * 86_400;

    private readonly LobbyScreen screen = new();
    private SceneObject page = null!;

    /// <param name="Wins">The player has something to take; null where there is nothing.</param>
    /// <param name="Takes">And has taken it.</param>
    private sealed record Event(Action? Wins, Action Takes);

    private static readonly Dictionary<string, Event> Events = new()
    {
        [nameof(UIEventJigsawPuzzle)] = new(static () =>
        {
            ActivitiesManager.Instance.CheckPuzzleEventState();
            Player.SetPuzzleCoinData(230, true, "", false);
            var picture = ActivitiesManager.Instance.PuzzleEventConfig!.PuzzleName[0];
            Player.SaveNewPuzzleData(picture);
            Player.GetPuzzleActivityDataByName(picture)!.IsCompleted = true;
        }, static () => (Player.PuzzleEvent.RewardClaimedState ??= [])[0] = true),
        [nameof(UIEventKeyFree)] = new(null, static () => { }),
        [nameof(UIEventLimitedPack)] = new(null, static () => Player.PurchaseLimitedPackActivity()),
        [nameof(UIEventLimitedProgressPack)] = new(static () => Player.AddSpendDiamondAmountDuringEvent(40), static () => Player.SetProgressBarCellClaimed(0)),
        [nameof(UIEventPiggyBank)] = new(static () => Player.AddPiggyBankScore(380), static () => Player.PurchasePiggyBankActivity()),
        [nameof(UIEventReadingReward)] = new(static () => Player.UpgradeReadingRewardLevel(0, 2), static () => Player.UpdateLicenseRewards(2, 0)),
        [nameof(UIEventSecretBox)] = new(static () =>
        {
            for (var i = 0; i < 3; i++)
                Player.AddSecretBoxOpenBoxCount();
        }, static () => Player.SetSecretBoxProgressCellClaimed(0)),
        [nameof(UIEventSignInSevenDays)] = new(static () => { }, static () => Player.SetSignInSevenDaysActivityData()),
    };

    public static TheoryData<string> Cards => [.. Events.Keys];

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose() => screen.Dispose();

    [Theory, MemberData(nameof(Cards))]
    public void FromBeforeItsFirstSecondToItsLast(string card)
    {
        Plan();
        Player.UpdateCurrentDay();
        (Player.TotalLoginDays, LoginTimeManager.IsTodayFirstLogin) = (3, false);
        Assert.False(Look(card, "0_before"));

        Pass(Wait);
        ActivitiesManager.Instance.CheckPiggyBankState(isPop: false);
        Player.RefreshNewReadingRewardActive();
        // Whoever was on the page when it began finds it with the next turn of the tabs.
        page.Get<UIPageEventsView>()!.ToggleSort(0);
        page.Get<UIPageEventsView>()!.ToggleSort(1);
        Assert.NotNull(Shown(card));
        Assert.True(Look(card, "1_running"));
        var open = Shown(card)!;
        if (Events[card].Wins is { } win)
        {
            win();
            Assert.True(Look(card, "2_to_take"));
            Popup(open, card, "2_to_take");
        }
        Events[card].Takes();
        // What can be bought once goes with that.
        if (Look(card, "3_taken"))
            Popup(open, card, "3_taken");
        else
        {
            Assert.Contains(card, (string[])[nameof(UIEventLimitedPack), nameof(UIEventPiggyBank)]);
            return;
        }

        Pass(Length - Wait - 5);
        Open(open);
        Assert.NotNull(WindowManager.Instance!.OpeningWindow);
        Pass(6);
        screen.Run(2);
        if (Scenes.FindFirst<UISubviewReadingReward>() is { } season)
        {
            // This page stays, but has nothing to give any more.
            screen.Tap<UISubviewReadingReward>("Claim");
            Assert.NotNull(Scenes.FindFirst<UIPopCommonTip>());
            season.Close();
            screen.Run(3);
        }
        Assert.Null(WindowManager.Instance.OpeningWindow);
        Assert.False(FullScreenLock.IsLocked);
        Assert.False(Look(card, "4_over"));
        Assert.Empty(screen.World.Faults);
    }

    /// <summary>The game's day turns over some seconds after midnight, and the card's badge with it.</summary>
    [Fact]
    public void TheCalendarCallsOnTheNewDay()
    {
        Player.UpdateCurrentDay();
        Player.ClaimDayReward(Player.GetCurrentDay());
        LoginTimeManager.Instance.Touch();
        Look(nameof(UICalRewardEventBlock), "today");
        var badge = page.GetInChildren<UICalRewardEventBlock>()!.Object.FindDeep("Waiting")!;
        Assert.False(badge.ActiveSelf);
        Pass(86_400);
        screen.Run(6);
        Assert.True(badge.ActiveSelf);
    }

    /// <summary>Midnight counts as coming in on another day, which is a task of the week.</summary>
    [Fact]
    public void ATaskThatMidnightCompletesIsMarked()
    {
        GameWorld.LogIn();
        TaskManager.Instance.RefreshTask();
        Look(nameof(UICalRewardEventBlock), "tasks");
        page.Get<UIPageEventsView>()!.ToggleSort(0);
        screen.Run(0.5f);
        Assert.False(IsAnyDone());
        Pass(86_400);
        screen.Run(2);
        Assert.True(IsAnyDone());

        bool IsAnyDone() => page.GetAllInChildren<UITaskListCell>().Exists(static cell => cell.Done?.ActiveSelf == true);
    }

    /// <summary>All of them, with the project's own rows.</summary>
    private static void Plan()
    {
        var (start, end) = (Text(Wait), Text(Length));
        var tables = DataEntityManager.Instance;
        Only(tables.ActivityPuzzle, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivityKeyFree, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivityLimitedPack, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivityLimitedProgressPack, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivityPiggyBank, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivitySecretBox, row => (row.StartTime, row.EndTime) = (start, end));
        Only(tables.ActivitySignInSevenDays, row => (row.StartTime, row.EndTime) = (start, end));
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1, BonusPlan = 1, StartTime = TimeUtil.MilliTimestamp + Wait * 1000, EndTime = TimeUtil.MilliTimestamp + Length * 1000 });

        static string Text(int seconds) => TimeUtil.Now.AddSeconds(seconds).ToString("yyyyMMddHHmmss");

        static void Only<T>(List<T> rows, Action<T> change)
        {
            rows.RemoveRange(1, rows.Count - 1);
            change(rows[0]);
        }
    }

    private void Pass(int seconds) => screen.World.Device.Elapsed += seconds * 1000L;

    /// <summary>The page of events, as it opens now.</summary>
    /// <returns>Whether it has the card.</returns>
    private bool Look(string card, string state)
    {
        if (page.Alive())
            page.Destroy();
        page = ResourcesAssetHelper.LoadGameObject("UI/Basic/Views/UIPageEventView", UIChiefDirector.Instance!.bottomCanvas.SafeRoot)!;
        var view = page.Get<UIPageEventsView>()!;
        view.InitView();
        view.ToggleSort(1);
        screen.Run(1);
        screen.Save($"state_{card}_{state}");
        return Shown(card) is not null;
    }

    private UIActivityCard? Shown(string card) => page.GetAllInChildren<UIActivityCard>().Find(shown => shown.GetType().Name == card);

    private void Open(UIActivityCard card)
    {
        if (card is UIEventReadingReward)
            UISubviewReadingReward.OpenAsPopup();
        else
            WindowManager.Instance!.OpenPanel(card.Popup);
        screen.Run(0.7f);
    }

    private void Popup(UIActivityCard card, string name, string state)
    {
        Open(card);
        screen.Save($"state_{name}_{state}_popup");
        WindowManager.Instance!.DestroyAllWindow();
        screen.Run(0.1f);
    }
}
