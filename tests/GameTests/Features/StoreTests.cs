using Fablet.Engine;
using Quorvel;
using Quorvel.Analytics;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class StoreTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public StoreTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 36, AssetModule = new AssetModule { Diamond = 5 } });
        OrvaneIAPUtility.Instance.Touch();
        screen.Run(0.1f);
    }

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    /// <param name="button">The price, or the card around it.</param>
    [Theory]
    [InlineData("Buy")]
    [InlineData("Icon")]
    public void TheFirstPurchaseBringsMoreAndThenTheOfferIsGone(string button)
    {
        new SceneObject("services").Add<SensorsInit>();
        UIPopStore.OpenAt(Item.Ticket);
        screen.Run(0.5f);
        screen.Save("store_tickets");
        screen.Tap<UIPopStore>("Diamonds");
        screen.Run(0.5f);
        screen.Save("store");
        Assert.Equal("200", Shown("Count"));
        screen.Tap(Cell.FindDeep(button)!);
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Assert.Equal(205, PlayerDataManager.Instance.Diamond);
        Assert.Equal("100", Shown("Count"));
        Assert.Equal(UserGrouping.LowValue, PlayerDataManager.Instance.Grouping);
        Assert.Equal(0.99, (double)AnalyticsTests.Journal().Single(static line => (string?)line["name"] == "PayRecharge")["values"]!["double0"]!);
    }

    [Fact]
    public void AnOfferIsBoughtFromItsPopup()
    {
        WindowManager.Instance!.LoadPanel<UIPopPackage>(nameof(UIPopPackage))!.Open();
        screen.Run(0.5f);
        screen.Save("offer");
        screen.Tap<UIPopPackage>("Buy");
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Assert.Equal(255, PlayerDataManager.Instance.Diamond);
        Assert.Null(PackageManager.Instance.GetLobbyPackage());
    }

    [Fact]
    public void ANewOfferAppearsAtTheEdgeOfTheLobby()
    {
        var bar = ResourcesAssetHelper.LoadGameObject("UI/Widgets/Lobby/LobbyRightBar", UIChiefDirector.Instance!.overlay.SafeRoot)!;
        screen.Run(0.1f);
        Assert.False(bar.FindDeep("Package")!.ActiveSelf);
        Assert.True(PackageManager.Instance.CouldShowPackage());
        Assert.True(bar.FindDeep("Package")!.ActiveSelf);
    }

    /// <summary>50 coins for a diamond, 40 after an advert.</summary>
    [Theory]
    [InlineData(39, "Advert", 0, 39)]
    [InlineData(250, "Normal", 5, 0)]
    [InlineData(290, "Normal", 5, 40)]
    [InlineData(290, "Advert", 7, 10)]
    [InlineData(291, "Vip", 7, 11)]
    public void CoinsBecomeDiamonds(int coins, string button, int diamonds, int coinsLeft)
    {
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 124 + coins, AssetModule = new AssetModule { Coin = coins } });
        PlayerDataManager.Instance.SubscriptionCardState = button == "Vip";
        WindowManager.Instance!.LoadPanel<UIPopCoinExchange>(nameof(UIPopCoinExchange))!.Open();
        screen.Run(0.5f);
        screen.Save("coin_exchange_" + button);
        screen.Tap<UIPopCoinExchange>(button);
        screen.Run(1);
        Assert.Equal((diamonds, coinsLeft), (PlayerDataManager.Instance.Diamond, PlayerDataManager.Instance.Coin));
        Assert.Equal(diamonds == 0, Scenes.FindFirst<UIPopCoinExchange>() is not null);
    }

    [Theory]
    [InlineData(39, true)] // the way is shown before there is enough for it
    [InlineData(100, false)] // two diamonds, with and without
    [InlineData(120, true)]
    public void AnAdvertIsOfferedForMoreDiamonds(int coins, bool isOffered)
    {
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 37, AssetModule = new AssetModule { Coin = coins } });
        WindowManager.Instance!.LoadPanel<UIPopCoinExchange>(nameof(UIPopCoinExchange))!.Open();
        screen.Run(0.5f);
        Assert.Equal(isOffered, Scenes.FindFirst<UIPopCoinExchange>()!.Object.FindDeep("Advert")!.ActiveSelf);
    }

    /// <summary>They lead from there to the store.</summary>
    [Fact]
    public void TheBalancesStayInReachOverTheExchangeWhenAWindowAboveItHasClosed()
    {
        UIChiefDirector.Instance!.LoadTopBar();
        WindowManager.Instance!.LoadPanel<UIPopCoinExchange>(nameof(UIPopCoinExchange))!.Open();
        screen.Run(0.5f);
        var balance = Scenes.FindAll<UIStatusItem>().First(static item => item.ItemType == Item.Diamond).Object.GetInChildren<Button>()!;
        Assert.True(Focus.IsReachable(balance));
        UIPopCommonWarningMin.AboutNetwork()!.Open();
        screen.Run(1);
        Assert.False(Focus.IsReachable(balance));
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.Run(1);
        Assert.True(Focus.IsReachable(balance));
    }

    [Theory]
    [InlineData(nameof(UIPopChangeUserAvatar))]
    [InlineData(nameof(UIPopCommonFeedback))]
    [InlineData(nameof(UIPopDayPassCard))]
    [InlineData(nameof(UIPopDiamondCard))]
    [InlineData(nameof(UIPopOnlineTimeReward))]
    [InlineData(nameof(UIPopReadingRewardPurchase))]
    public void ANoticeLeavesTheButtonsFree(string offer)
    {
        var (width, height) = (Screen.Width, Screen.Height);
        try
        {
            foreach (var (wide, high) in (ReadOnlySpan<(int, int)>)[(width, height), (596, 960)])
            {
                Screen.Resize(wide, high);
                var view = WindowManager.Instance!.LoadPanel<UIBaseAnimationView>(offer)!;
                view.Open();
                // Also while the view still comes in.
                screen.Run(wide == width ? 0.5f : 0);
                UITipCache.Instance.AddTipsDict("TIP_IAP_PURCHASE_USER_CANCELED");
                screen.Run(0.7f);
                var notice = Scenes.FindFirst<UIPopCommonTip>()!.Object.Box;
                screen.Save($"notice_{offer}_{wide}");
                Assert.DoesNotContain(view.Object.GetAllInChildren<Button>(), button => button.Object.Box.AreaIn(notice).Overlaps(notice.Area));
                WindowManager.Instance.DestroyAllWindow();
            }
        }
        finally
        {
            Screen.Resize(width, height);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyWhoNeedsTicketsHearsOfThemBeforeAStoryBeginsAgain(bool hasPass)
    {
        if (hasPass)
            PlayerDataManager.Instance.AddDayPassCard("S001");
        var choice = WindowManager.Instance!.LoadPanel<UIPopRestart>(nameof(UIPopRestart))!;
        choice.SetStoryInfo("S001", 2);
        choice.Open();
        screen.Run(0.1f);
        Assert.Equal(!hasPass, choice.Object.GetAllInChildren<Label>().Exists(static label => label.Text.Contains("ticket")));
    }

    /// <summary>Whoever leaves at the end of a chapter stands at the first line of the next one.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    public void OnlyAChapterThatWasBegunCanBeginAgain(int lines)
    {
        var brief = new BriefStoryData { Code = "S001", CurChapterIndex = 2, ChapterLineCounts = new() { [1] = 90, [2] = lines } };
        PlayerDataManager.Instance.Init(new PlayerModel { SimpleStoryModule = new() { StoryBriefs = { ["S001"] = brief } } });
        var choice = WindowManager.Instance!.LoadPanel<UIPopRestart>(nameof(UIPopRestart))!;
        choice.SetStoryInfo("S001", 2);
        Assert.Equal(lines > 0, choice.Object.FindDeep("Chapter")!.ActiveSelf);
    }

    /// <summary>At the foot of the screen a story has its answers.</summary>
    [Fact]
    public void ANoticeLeavesTheFootWhenThePopupBelowItHasClosed()
    {
        var view = WindowManager.Instance!.LoadPanel<UIBaseAnimationView>(nameof(UIPopDiamondCard))!;
        view.Open();
        UITipCache.Instance.AddTipsDict("TIP_IAP_PURCHASE_USER_CANCELED");
        screen.Run(0.5f);
        var notice = Scenes.FindFirst<UIPopCommonTip>()!.Object.Box;
        Assert.InRange(notice.AnchoredPosition.Y, 0, 200);
        view.Close();
        screen.Run(0.2f);
        Assert.InRange(notice.AnchoredPosition.Y, 1500, 1920);
    }

    /// <param name="tickets">Without any the game soon asks for one, and hears of all balances.</param>
    [Theory]
    [InlineData(9)]
    [InlineData(0)]
    public void AnExchangeWhoseAnswerWasLostIsMadeOnce(int tickets)
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 130 + tickets, AssetModule = new AssetModule { Coin = 250, Ticket = tickets } });
        WindowManager.Instance!.LoadPanel<UIPopCoinExchange>(nameof(UIPopCoinExchange))!.Open();
        screen.Run(0.5f);
        using (TestServer.LoseReplies())
        {
            screen.Tap<UIPopCoinExchange>("Normal");
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(0.5f);
        screen.Tap<UIPopCoinExchange>("Normal");
        screen.Run(1);
        Assert.Equal((5, 0), (PlayerDataManager.Instance.Diamond, PlayerDataManager.Instance.Coin));
        Assert.Null(Scenes.FindFirst<UIPopCommonWarningMin>());
    }

    private static SceneObject Cell => Scenes.FindFirst<UIPopStore>()!.Object.FindDeep("First")!;

    private static string Shown(string label) => Cell.FindDeep(label)!.Get<Label>()!.Text;
}
