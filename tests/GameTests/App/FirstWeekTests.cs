using Fablet.Engine;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

/// <summary>A new player who comes each evening, reads a little, and takes whatever the lobby offers. The pictures are worth a look after a change of tables.</summary>
public sealed class FirstWeekTests
{
    /// <summary>What leads to the gift, by its name in the view.</summary>
    private static readonly string[] Buttons = ["Claim", "Collect", "Gift1"];

    private readonly Evening clock = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    [Fact]
    public void EachEveningHasItsGifts()
    {
        using var lobby = new LobbyRun(asNewPlayer: true, clock: clock);
        lobby.Tap(Scenes.FindFirst<UIChooseTypeCell>()!.Object);
        lobby.Tap<UIPopRecommendedChooseV2>("Continue");
        lobby.Tap(Scenes.FindFirst<UIRecommendedReadingCell>()!.Object);
        lobby.WaitForStory();
        // Nobody is disturbed before the first chapter has ended.
        lobby.Game.OnPage = page => Assert.True(page is not (ReaderPage.Text or ReaderPage.Choice) || WindowManager.Instance!.Popup is null);
        lobby.Game.Reader.Enabled = true;
        lobby.Game.ReadToTheEnd();
        lobby.Game.Reader.Enabled = false;
        lobby.Run(1);
        lobby.Tap(UIStoryScene.UIInteractable!.FindDeep("Home")!);
        lobby.Game.ReadUntil(static () => GameRun.IsInLobby);
        // Who comes twice on an evening finds no gift again.
        int[] days = [1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
        for (var i = 0; i < days.Length; i++)
        {
            var (day, isNew) = (days[i], i == 0 || days[i] > days[i - 1]);
            if (i > 0)
            {
                clock.Time += TimeSpan.FromDays(isNew ? 1 : 0);
                lobby.Game.Restart();
                lobby.Game.Reader.Enabled = false;
                lobby.Game.ReadUntil(static () => GameRun.IsInLobby);
            }
            // The first gift is looked at for long.
            lobby.Run(i == 0 ? 20 : 1);
            string[] expected = !isNew ? [] : day <= 7 ? [nameof(UIPopNewHandDayReward), nameof(UIPopCalendarReward)] : [nameof(UIPopCalendarReward)];
            Assert.Equal(expected, TakeAll(lobby, day));
            Assert.Equal(Math.Min(day, 7), Player.FirstSevenDaysRewardClaimedDay);
            // One tap leads on in the story.
            Assert.Equal(Player.LastStory, Scenes.FindFirst<UIStoryCarousel>()!.curStoryCode);
            lobby.Tap(Scenes.FindAll<UINavigationItem>()[2].Object);
            lobby.Save($"week{day}_tasks");
            lobby.Tap<UIPageEventsView>("EventsTab");
            lobby.Save($"week{day}_events");
            // Only what still waits is gold.
            Assert.False(Scenes.FindFirst<UICalRewardEventBlock>()!.Object.FindDeep("Waiting")!.ActiveSelf);
        }
        Assert.Empty(lobby.Faults);
    }

    /// <summary>A player who closes whatever comes, without a look at it.</summary>
    [Fact]
    public void NobodyIsPressed()
    {
        using var lobby = new LobbyRun(asNewPlayer: true, clock: clock);
        ChooseNoStory();
        // Each start offers some, until one is opened.
        ComeBack(lobby, days: 0);
        lobby.Run(1);
        ChooseNoStory();
        lobby.Game.Reader.Story = "S002";
        Read(lobby, () => lobby.Game.Pages.Count > 5);
        // The first tap brings the story's menu.
        for (var tap = 0; tap < 2; tap++)
            lobby.Tap(Scenes.FindFirst<UIStoryHUDMenu>()!.Object.FindDeep("Back")!);
        lobby.Game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.Empty(CloseAll(lobby));
        // The story's end suggests another one: then there is room for one more window.
        Read(lobby, static () => Scenes.FindFirst<UIPopSimilarStories>() is not null);
        lobby.Run(1);
        lobby.Save("week_story_over");
        lobby.Game.World.Host.Press(Key.Escape);
        lobby.Game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.Equal([nameof(UIPopNewHandDayReward)], CloseAll(lobby));
        ComeBack(lobby, days: 0);
        Assert.Equal([nameof(UIPopNewHandDayReward), nameof(UIPopCalendarReward)], CloseAll(lobby));
        for (var day = 2; day <= 10; day++)
        {
            ComeBack(lobby, days: 1);
            Assert.Equal([nameof(UIPopNewHandDayReward), nameof(UIPopCalendarReward)], CloseAll(lobby));
            // Nothing else leads to the first week's gifts.
            ComeBack(lobby, days: 0);
            Assert.Equal([nameof(UIPopNewHandDayReward)], CloseAll(lobby));
        }
        Assert.Empty(lobby.Faults);

        void ChooseNoStory()
        {
            lobby.Tap(Scenes.FindFirst<UIChooseTypeCell>()!.Object);
            lobby.Tap<UIPopRecommendedChooseV2>("Continue");
            lobby.Tap<UIPopRecommendedReading>("Close");
            Assert.Empty(CloseAll(lobby));
        }
    }

    private void ComeBack(LobbyRun lobby, int days)
    {
        clock.Time += TimeSpan.FromDays(days);
        UserDataManager.Instance.SetLastPosition("Lobby");
        lobby.Game.Restart();
        lobby.Game.Reader.Enabled = false;
        lobby.Game.ReadUntil(static () => GameRun.IsInLobby);
    }

    private static void Read(LobbyRun lobby, Func<bool> isEnough)
    {
        lobby.Game.Reader.Enabled = true;
        lobby.Game.ReadUntil(isEnough);
        lobby.Game.Reader.Enabled = false;
    }

    private static List<string> CloseAll(LobbyRun lobby)
    {
        var seen = new List<string>();
        lobby.Run(1);
        while (WindowManager.Instance!.OpeningWindow?.Close.Target is UIBaseAnimationView view)
        {
            seen.Add(view.GetType().Name);
            lobby.Tap(view.Object.FindDeep("Close")!, 2);
        }
        return seen;
    }

    /// <summary>One popup after the other.</summary>
    private static List<string> TakeAll(LobbyRun lobby, int day)
    {
        var seen = new List<string>();
        while (WindowManager.Instance!.OpeningWindow?.Close.Target is UIBaseAnimationView view)
        {
            if (view is UIPopCommonReward)
            {
                lobby.Tap<UIPopCommonReward>("Collect");
                lobby.Run(1);
                continue;
            }
            if (seen.LastOrDefault() == view.GetType().Name)
            {
                // It stays open when its gift is taken.
                lobby.Tap(view.Object.FindDeep("Close")!);
                continue;
            }
            seen.Add(view.GetType().Name);
            lobby.Save($"week{day}_{seen.Count}");
            lobby.Tap(view is UIPopCalendarReward calendar ? calendar.Object.GetAllInChildren<CalendarDayItem>()[calendar.Today - 1].Object
                : Buttons.Select(view.Object.FindDeep).FirstOrDefault(static button => button.Alive()) ?? view.Object.FindDeep("Close")!);
            lobby.Run(1.5f);
        }
        return seen;
    }

    private sealed class Evening : TimeProvider
    {
        /// <summary>The first day of a round of events, which begins by the player's own clock.</summary>
        public DateTimeOffset Time { get; set; } = new(new DateTime(2027, 1, 4, 19, 0, 0, DateTimeKind.Local));

        public override DateTimeOffset GetUtcNow() => Time;
    }
}
