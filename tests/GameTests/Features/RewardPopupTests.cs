using Fablet.Engine;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests;

public sealed class RewardPopupTests : IDisposable
{
    private readonly LobbyScreen screen = new();
    private readonly List<string> told = [];

    public RewardPopupTests()
    {
        TamberEventManager.AddListener<ShowStatusFxEvent>(e => told.Add($"{e.Type} lands"));
        TamberEventManager.AddListener<UpdateStatusCount>(e => told.Add($"{e.Type} counts"));
    }

    public void Dispose() => screen.Dispose();

    [Fact]
    public void MoneyFliesToItsCountersWhenThePopupCloses()
    {
        UIPopCommonReward.PopReward([new ItemGroup(Item.Ticket, 5), new ItemGroup(Item.Coin, 200), new ItemGroup(Item.Avatar, 3)], null, () => told.Add("end"));
        UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, 1200)], null, null);
        screen.Run(0.6f);
        Assert.Single(Scenes.FindAll<UIPopCommonReward>());
        screen.Tap<UIPopCommonReward>("Collect");
        Assert.Empty(told);
        screen.Run(0.3f);
        screen.Save("reward_flight");
        screen.Run(1);
        Assert.Equal(["end", "Ticket lands", "Coin lands", "Ticket counts", "Coin counts", "Avatar counts"], told);
        Assert.Contains("×1,200", Scenes.FindFirst<UIPopCommonReward>()!.Object.GetAllInChildren<Label>().Select(label => label.Text));
    }

    [Fact]
    public void OverAStorysPageOnlyTicketsFly()
    {
        UITopBar.IsInStoryLauncher = true;
        UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, 3), new ItemGroup(Item.Ticket, 1)], null, null);
        screen.Run(0.6f);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(1.5f);
        Assert.Equal(["Ticket lands", "Diamond counts", "Ticket counts"], told);
    }

    [Fact]
    public void TheCounterShowsOverAnyViewWhatHasArrived()
    {
        UIChiefDirector.Instance!.LoadTopBar();
        var calendar = WindowManager.Instance!.LoadPanel<UIPopCalendarReward>(nameof(UIPopCalendarReward))!;
        calendar.InitView();
        calendar.Open();
        screen.Run(0.6f);
        var icon = Scenes.FindAll<UIStatusItem>().First(static item => item.ItemType == Item.Diamond).Object.Find("Icon")!.Box;
        UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, 3)], null, null);
        screen.Run(0.6f);
        var goal = Scenes.FindFirst<UIPopCommonReward>()!.Object.FindDeep("Diamonds")!;
        screen.Tap<UIPopCommonReward>("Collect");
        Assert.Equal(icon.Object.Position.X, goal.Position.X, 0.01f);
        screen.Run(1.1f);
        Assert.True(IsInSight());
        screen.Run(1);
        Assert.False(IsInSight());

        // A diamond is green, the night before it isn't.
        bool IsInSight() => screen.World.Host.Picture().GetPixel((int)icon.ToScreen(icon.Area.Center).X, Screen.Height - (int)icon.ToScreen(icon.Area.Center).Y).Green > 100;
    }

    [Fact]
    public void APageWithACounterOfItsOwnNeedsNoOther()
    {
        UIChiefDirector.Instance!.LoadTopBar();
        SubviewManager.Instance!.LoadPanel<UISubviewUserImage>(nameof(UISubviewUserImage))!.Open();
        screen.Run(1);
        var counter = Scenes.FindFirst<UISubviewUserImage>()!.Object.GetInChildren<UIStatusItem>()!.Object.Find("Icon")!;
        UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, 3)], null, null);
        screen.Run(0.6f);
        var goal = Scenes.FindFirst<UIPopCommonReward>()!.Object.FindDeep("Diamonds")!;
        screen.Tap<UIPopCommonReward>("Collect");
        Assert.Equal(counter.Position.X, goal.Position.X, 0.01f);
    }

    /// <summary>The clock of the tickets goes on meanwhile.</summary>
    [Fact]
    public void NoCounterKnowsMoreThanHasArrived()
    {
        UIChiefDirector.Instance!.LoadTopBar();
        screen.Run(0.1f);
        var before = Counts();
        List<ItemGroup> gift = [new(Item.Ticket, 2), new(Item.Diamond, 3)];
        PlayerDataManager.Instance.AddItems(gift, false, "gift", (_, _, _) => UIPopCommonReward.PopReward(gift, null, null), null, ItemSource.res_mail, -1);
        screen.Run(2);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(0.3f);
        Assert.Equal(before, Counts());
        screen.Run(1);
        Assert.Equal((before.Tickets + 2, before.Diamonds + 3), Counts());

        static (int Tickets, int Diamonds) Counts() => (Count(Item.Ticket), Count(Item.Diamond));

        static int Count(Item kind) =>
            int.Parse(Scenes.FindAll<UIStatusItem>().First(item => item.ItemType == kind).Object.FindDeep("Count")!.Get<Label>()!.Text, System.Globalization.CultureInfo.InvariantCulture);
    }

    /// <summary>Some views want only the tickets.</summary>
    [Fact]
    public void ACounterThatWasAwayComesBackWithWhatHasArrived()
    {
        UIChiefDirector.Instance!.LoadTopBar();
        screen.Run(0.1f);
        var counter = Scenes.FindAll<UIStatusItem>().First(static item => item.ItemType == Item.Diamond).Object;
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Diamond));
        PlayerDataManager.Instance.AddDiamond(7, true, null, null, ItemSource.res_mail);
        screen.Run(1);
        TamberEventManager.Raise(new ActiveStateTypeEvent(Item.Diamond));
        Assert.Equal("27", counter.GetInChildren<Label>()!.Text);
    }

    /// <param name="tappedAfter">Seconds; 3.3 is a moment before it goes by itself. 0: never.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(3.3f)]
    [InlineData(0)]
    public void NobodyTakesAGiftTwice(float tappedAfter)
    {
        UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, 3)], null, null);
        screen.Run(tappedAfter);
        if (tappedAfter > 0)
            screen.World.Host.Tap(new(60, 700));
        screen.Run(tappedAfter > 0 ? 1.5f : 6);
        Assert.Null(Scenes.FindFirst<UIPopCommonReward>());
        Assert.Equal(["Diamond lands", "Diamond counts"], told);
    }

    [Fact]
    public void ATaskIsDoneWhileATipShows()
    {
        using var lobby = new LobbyRun();
        UITipCache.Instance.AddTipsDict("One evening, one lantern.", asItIs: true);
        var task = WindowManager.Instance!.LoadPanel<UIPopCommonRewardCoinTip>(nameof(UIPopCommonRewardCoinTip))!;
        task.SetTip(1200, "TASK_CHAPTERS_2", (int)Item.Coin);
        task.Open();
        lobby.Run(0.6f);
        var (tip, reward) = (Scenes.FindFirst<UIPopCommonTip>()!.Object.Box, task.Object.Box);
        Assert.True(reward.AreaIn(tip).Y > tip.Area.Top || reward.AreaIn(tip).Top < tip.Area.Y);
    }

    [Fact]
    public void NothingWonIsNoPopup()
    {
        UIPopCommonReward.PopReward([], null, null, closeAction: () => told.Add("closed"));
        screen.Run(0.6f);
        Assert.Null(Scenes.FindFirst<UIPopCommonReward>());
        Assert.Equal(["closed"], told);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(5)]
    [InlineData(9)]
    public void AllRewardsFitOnTheScreen(int count)
    {
        Item[] kinds = [Item.Ticket, Item.Diamond, Item.Coin, Item.JigsawCoin];
        UIPopCommonReward.PopReward([.. Enumerable.Range(0, count).Select(i => new ItemGroup(kinds[i % 4], i * i * 40 + 1))], null, null);
        screen.Run(0.6f);
        screen.Save($"reward_{count}");
        var view = Scenes.FindFirst<UIPopCommonReward>()!.Object;
        var button = view.FindDeep("Collect")!.Box.AreaIn(view.Box);
        Assert.All(view.GetAllInChildren<UIRewardCell>(), cell => Assert.True(cell.Object.Box.AreaIn(view.Box).Y > button.Top));
        Assert.Equal(count, view.GetAllInChildren<UIRewardCell>().Count);
    }
}
