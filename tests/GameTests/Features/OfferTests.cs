using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.DayPassSystem;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>What is on sale for a while, with the project's own tables: in May 2031 the 70th round is in its second week.</summary>
public sealed class OfferTests : IDisposable
{
    private const long Week = 7 * 86_400_000L;

    private readonly LobbyScreen screen = new();

    /// <summary>The server goes by its own clock.</summary>
    internal static int SeasonOfToday => (int)(DateTime.UtcNow - new DateTime(2026, 1, 5)).TotalDays / 28 + 1;

    public OfferTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 113, AssetModule = new AssetModule { Diamond = 50, LatestTicketRecoveryTime = new DateTimeOffset(2031, 5, 1, 12, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds() } });
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
    }

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    [Fact]
    public void ThePackOfTheWeekIsBoughtOnce()
    {
        var button = ResourcesAssetHelper.LoadGameObject("UI/Basic/Prefab/Lobby_LimitedPackBtn", UIChiefDirector.Instance!.overlay.SafeRoot)!;
        Assert.True(button.Get<UILimitedPackBtn>()!.RefreshBtn());
        screen.Tap(button.FindDeep("Offer")!);
        screen.Run(0.5f);
        screen.Save("limited_pack");
        Pay<UIPopActivityLimitedPack>("Buy");
        Assert.Equal(850, Player.Diamond);
        Assert.False(button.Get<UILimitedPackBtn>()!.RefreshBtn());
    }

    /// <summary>Whatever pack was bought, the offer is over.</summary>
    [Fact]
    public void NoClockRunsForAnOfferThatIsOver()
    {
        Assert.NotNull(PackageManager.Instance.GetRecommendPackage(true));
        var bar = ResourcesAssetHelper.LoadGameObject("UI/Widgets/Lobby/LobbyRightBar", UIChiefDirector.Instance!.overlay.SafeRoot)!;
        var button = bar.FindDeep("Package")!;
        Assert.True(button.Get<UIPackageCountDownBtn>()!.RefreshBtn());
        Activities.RefreshLimitedPackConfig();
        Open<UIPopActivityLimitedPack>();
        Pay<UIPopActivityLimitedPack>("Buy");
        screen.Run(2);
        Assert.False(button.ActiveSelf);
    }

    /// <summary>Two of its three chapters are out. Nothing pops up for a new player, but the gift is there, and is told as soon as a window may open.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void AFreeDayIsForAStoryThatGoesOn(int nextChapter, bool isGiven)
    {
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel
        {
            Stories = [new StoryInfoModel { Code = "S001", Stacking = true, Updating = true, TotalChapterCount = 3, Chapters = [new ChapterInfo { ID = 1 }, new ChapterInfo { ID = 2 }] }],
        });
        GameConfigManager.Instance.ApplyPlayerInfo(new RpServerBaseInfoModel { SpecialRecommendStories = new() { ["DayPass"] = ["S001"] } });
        Player.InitStory("S001");
        Player.SetCurChapterIndex(Player.GetStoryBrief("S001")!, nextChapter);
        LoginTimeManager.Instance.MainViewPopCheck();
        Assert.Equal((isGiven, null), (Player.HasFreeDayPassCard(), WindowManager.Instance!.OpeningWindow));

        // Half a day later, and only once.
        screen.World.Device.Elapsed += Week / 14;
        DayPassManager.Instance.TryGetFreeDayPass(isPop: true);
        Assert.Equal((isGiven, isGiven ? Player.DayPassCardDuration : 0), (Scenes.FindFirst<UIPopFreeDayPassCard>() is not null, Player.GetFinishTime("S001")));
        WindowManager.Instance!.DestroyAllWindow();
        DayPassManager.Instance.TryGetFreeDayPass(isPop: true);
        Assert.Null(Scenes.FindFirst<UIPopFreeDayPassCard>());
    }

    [Fact]
    public void AStoryOfTheWeekendIsAStepAway()
    {
        screen.World.Device.Elapsed += Week / 7;
        var stories = Activities.GetKeyFreeActivityStories()!;
        GameConfigManager.Instance.InitializeBaseInfo(new RpServerBaseInfoModel { Stories = [.. stories.Select(static code => new StoryInfoModel { Code = code, Stacking = true, Tags = ["101"], Chapters = [new ChapterInfo { ID = 1 }] })] });
        Open<UIPopKeyFree>();
        screen.Save("key_free");
        screen.Tap<UIPopKeyFree>("Book");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopStoryLauncher>() is not null);
        Assert.Null(Scenes.FindFirst<UIPopKeyFree>());
    }

    [Fact]
    public void WhatReadingSavedIsPaidOutOnce()
    {
        Activities.CheckPiggyBankState(isPop: false);
        Activities.TriggeActivityTask(ActivityTaskTriggerType.FinishChapter, null);
        var saved = Activities.ExchangeScoreToDiamond();
        Open<UIPopPiggyBank>();
        screen.Save("piggy_bank");
        screen.Tap<UIPopPiggyBank>("Help");
        screen.Run(0.5f);
        screen.Save("piggy_bank_help");
        // Who has read it taps it away.
        var help = Scenes.FindFirst<UIWarningPlane>()!.Object;
        screen.Tap(help);
        screen.Run(0.3f);
        Assert.Equal("closed", help.Get<Animator>()!.GetState(0));
        Pay<UIPopPiggyBank>("Buy");
        Assert.Equal(50 + saved, Player.Diamond);
        Assert.False(Activities.IsPiggyBankActive());
    }

    [Fact]
    public void AButtonThatRestsStaysAsItLooksWhileNothingCanBeTapped()
    {
        Activities.CheckPiggyBankState(isPop: false);
        Open<UIPopPiggyBank>();
        screen.Run(1);
        var view = Scenes.FindFirst<UIPopPiggyBank>()!;
        var buy = view.Object.FindDeep("Buy")!.Box;
        buy.Object.Get<Button>()!.Interactable = false;
        var before = Look();
        view.DisableAllButtons();
        screen.Run(0.2f);
        Assert.Equal(before, Look());

        SkiaSharp.SKColor Look()
        {
            using var picture = screen.World.Host.Picture();
            var edge = buy.ToScreen(new Vector2(buy.Area.X + 60, buy.Area.Center.Y));
            return picture.GetPixel((int)edge.X, picture.Height - (int)edge.Y);
        }
    }

    [Fact]
    public void AStepIsClaimedOnceAndOnlyWhenItIsReached()
    {
        screen.World.Device.Elapsed += Week;
        Assert.True(Activities.IsLimitedProgressPackActive());
        Player.SpendDecentHat(40, true, null, null, ItemUseSource.use_choice);
        screen.World.WaitUntil(static () => Player.Diamond == 10);
        Open<UIPopActivityLimitedProgressPack>();
        screen.Save("progress_pack");
        screen.Tap<UIPopActivityLimitedProgressPack>("Claim");
        screen.World.WaitUntil(static () => Player.Coin == 100);
        screen.Run(0.5f);
        Assert.Equal([0], Player.LimitedProgressPackEvent.ClaimedRewardIdList!);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        var popup = Scenes.FindFirst<UIPopActivityLimitedProgressPack>()!.Object;
        foreach (var (step, says) in (ReadOnlySpan<(string, string)>)[("Step1", "Done"), ("Step5", "Not yet")])
        {
            screen.Tap(popup.FindDeep(step)!.FindDeep("Gift")!);
            screen.Run(0.3f);
            Assert.Equal(says, popup.FindDeep("Wait")!.GetInChildren<Label>()!.Text);
            screen.Tap<UIPopActivityLimitedProgressPack>("Wait");
            screen.Run(1);
        }
        screen.Save("progress_pack_last");
        Assert.Equal([0], Player.LimitedProgressPackEvent.ClaimedRewardIdList!);
    }

    [Fact]
    public void SecretBoxesOpenOneByOneAndTheirGiftsComeOnce()
    {
        screen.World.Device.Elapsed += 2 * Week;
        Assert.True(Activities.IsSecretBoxActive());
        Open<UIPopSecretBox>();
        screen.Save("secret_box");
        Pay<UIPopSecretBox>("Buy");
        screen.Save("secret_box_opened");
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        Assert.Equal(1, Player.SecretBoxEvent.OpenBoxCount);
        Assert.True(Player.Diamond >= 130);

        var coins = Player.Coin;
        var gift = Scenes.FindFirst<UISecretBoxProgressCell>()!.Object.FindDeep("Gift")!;
        screen.Tap(gift);
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Assert.Equal(coins + 200, Player.Coin);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        screen.Tap<UISecretBoxProgressCell>("Gift");
        screen.Run(0.5f);
        screen.Save("secret_box_claimed");
        Assert.Equal(coins + 200, Player.Coin);

        screen.Tap<UIPopSecretBox>("Secret");
        screen.Run(0.5f);
        screen.Tap<UIPopSecretBoxTipPanel>("Rates");
        screen.Run(0.3f);
        screen.Save("secret_box_odds");
    }

    /// <summary>Else it would come in front of the question about the next one.</summary>
    [Fact]
    public void WhoGoesOnBuyingSeesFirstWhatTheLastBoxHeld()
    {
        screen.World.Device.Elapsed += 2 * Week;
        Assert.True(Activities.IsSecretBoxActive());
        Open<UIPopSecretBox>();
        screen.Tap<UIPopSecretBox>("Buy");
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Player.SecretBoxEvent.OpenBoxCount == 1);
        screen.Run(0.7f);
        Assert.Null(Scenes.FindFirst<UIPopCommonReward>());
        screen.Tap<UIPopSecretBox>("Buy");
        screen.Run(0.2f);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonReward>());
        Assert.Null(Scenes.FindFirst<UIPopDeviceStore>());
    }

    [Fact]
    public void ABoxThatTheStoreDoesNotKnowShowsThePriceOfItsTable()
    {
        screen.World.Device.Elapsed += 2 * Week;
        Assert.True(Activities.IsSecretBoxActive());
        var package = DataEntityManager.Instance.GetActivityPackageData(DataEntityManager.Instance.SecretBoxProductId!)!;
        (package.ProductIdGP, package.PriceUSD) = ("", 1999);
        Open<UIPopSecretBox>();
        Assert.Equal("$19.99", Scenes.FindFirst<UIPopSecretBox>()!.Object.FindDeep("Buy")!.GetInChildren<Label>()!.Text);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(3, 4 / 9f)]
    [InlineData(12, 1)]
    public void TheWayToTheGiftsIsEvenlyDivided(int opened, float share) => Assert.Equal(share, UIPopSecretBox.ShareOfWay([2, 5, 10], opened), 0.001f);

    [Fact]
    public void ThePassGivesEachLevelOnceAndTheUpgradeAllThatLieBehind()
    {
        BeginSeason();
        DataEntityManager.Instance.LoadReadingRewards().ForEach(static row => row.Cost = 10);
        Player.AddReadingRewardExp(610);
        Activities.TryUpgradeLevel();
        Assert.Equal((5, 60), (Player.ReadingRewardLevel, Player.ReadingRewardExp));

        UISubviewReadingReward.OpenAsPopup();
        screen.Run(0.8f);
        screen.Save("reading_pass");
        // 40, 50 and 60 coins, 3 diamonds, a ticket.
        screen.Tap<UISubviewReadingReward>("Claim");
        Collect();
        Assert.Equal((150, 53, 1), (Player.Coin, Player.Diamond, Player.Ticket));
        screen.Tap<UISubviewReadingReward>("Claim");
        screen.Run(0.5f);
        Assert.NotNull(Scenes.FindFirst<UIPopCommonWarningMin>());
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(0.5f);

        screen.Tap<UISubviewReadingReward>("Add");
        screen.Run(0.5f);
        screen.Tap<UIPopReadingRewardIncreaseLevel>("Plus");
        screen.Run(0.2f);
        screen.Save("reading_pass_levels");
        // The price is that of the number in the field, also while somebody still types.
        var levels = Scenes.FindFirst<UIPopReadingRewardIncreaseLevel>()!.Object;
        screen.Tap(levels.FindDeep("Number")!);
        foreach (var (digit, price) in (ReadOnlySpan<(string, string)>)[("3", "30"), ("2", "20")])
        {
            screen.World.Host.Press(Key.End);
            screen.World.Host.Press(Key.Backspace);
            screen.World.Host.Type(digit);
            Assert.Equal(price, levels.FindDeep("Cost")!.Get<Label>()!.Text);
        }
        screen.Tap<UIPopReadingRewardIncreaseLevel>("Buy");
        screen.World.WaitUntil(static () => Player.ReadingRewardLevel == 7);
        Assert.Equal("33", levels.FindDeep("Balance")!.Get<Label>()!.Text);
        screen.Run(0.5f);
        Assert.Equal("2 levels up", Scenes.FindFirst<UIPopCommonWarningMin>()!.Object.FindDeep("Title")!.Get<Label>()!.Text);
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        Scenes.FindFirst<UIPopReadingRewardIncreaseLevel>()!.Close();
        screen.Run(0.5f);

        screen.Tap<UISubviewReadingReward>("Help");
        screen.Run(0.5f);
        screen.Save("reading_pass_rules");
        Scenes.FindFirst<UIPopReadingRewardTip>()!.Close();
        screen.Run(0.5f);
        screen.Tap<UISubviewReadingReward>("Upgrade");
        screen.Run(0.5f);
        screen.Save("reading_pass_upgrade");
        Pay<UIPopReadingRewardPurchase>("Buy");
        Collect();
        screen.Save("reading_pass_upgraded");
        Assert.Equal(133, Player.Diamond);
        screen.Tap<UISubviewReadingReward>("All");
        Collect();
        screen.Save("reading_pass_claimed");
        // Four times 70 diamonds, two times 5 tickets and coins; beside them 80 coins and 3 diamonds.
        Assert.Equal((133 + 280 + 3, 11), (Player.Diamond, Player.Ticket));
        Assert.Equal((7, 7), (Player.ReadingRewardFreeLicenseRewards, Player.ReadingRewardAdvancedLicenseRewards));

        void Collect()
        {
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
            screen.Run(0.5f);
            Scenes.FindFirst<UIPopCommonReward>()!.Close();
            screen.Run(1);
        }
    }

    /// <summary>Gifts and the upgrade were asked for in the season's last moment, and come in the next one.</summary>
    [Fact]
    public void WhatComesLateLeavesTheNextSeasonItsGifts()
    {
        BeginSeason();
        Player.UpgradeReadingRewardLevel(0, 5);
        UISubviewReadingReward.OpenAsPopup();
        screen.Run(0.8f);
        Scenes.FindFirst<UISubviewReadingReward>()!.OnBasicClaimButton();
        BeginSeason(later: 1);
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Assert.Equal((150, 0), (Player.Coin, Player.ReadingRewardFreeLicenseRewards));
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);

        screen.Tap<UISubviewReadingReward>("Upgrade");
        screen.Run(0.5f);
        screen.Tap<UIPopReadingRewardPurchase>("Buy");
        screen.Run(0.5f);
        BeginSeason(later: 2);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Player.ReadingRewardIsAdvanced);
        Assert.True(Scenes.FindFirst<UISubviewReadingReward>()!.Object.FindDeep("All")!.ActiveSelf);
    }

    [Theory]
    [InlineData(12, 10)]
    [InlineData(15, 12)]
    public void SubscribersPayRoundedUp(int price, int paid)
    {
        Player.IsSpecialPassEnabled = true;
        Assert.Equal(paid, Player.GetTrueCost(price));
    }

    [Fact]
    public void OnlyTheFirstPurchaseBringsMore()
    {
        Assert.Equal(10, Bought());
        Player.AddStorePayTimes("Tickets5");
        Assert.Equal(5, Bought());

        static int Bought() => new PurchaseGoods(new IAPData { OrderID = "1", ProductId = "fablet.tickets5", Tokens = [] }).Items()[0].ItemCount;
    }

    [Fact]
    public void ASecondPassRunsOnBehindTheFirst()
    {
        Player.AddDayPassCard("S001");
        var first = Player.GetFinishTime("S001");
        Player.AddDayPassCard("S001");
        Assert.Equal(2 * first, Player.GetFinishTime("S001"));
    }

    /// <summary>Half of the time for the next ticket had passed when the game looked.</summary>
    [Fact]
    public void TimeThatHasPassedForTheNextTicketCounts()
    {
        var now = new DateTimeOffset(2031, 5, 1, 12, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();
        GameWorld.LogIn(new SimplePlayerModel { UserId = 503, AssetModule = new AssetModule { LatestTicketRecoveryTime = now } });
        var (_, seconds) = Player.TicketGrowth;
        screen.World.Device.Elapsed += seconds * 1500;
        screen.World.WaitUntil(static () => Player.Ticket == 1);
        Assert.InRange(Player.GetNextRecoveryLeftTime(), seconds / 2 - 60, seconds / 2 + 1);
    }

    /// <summary>The server has taken the diamonds, but the game doesn't know: asked again it takes no more, though what is left wouldn't reach.</summary>
    [Fact]
    public void ALevelIsPaidOnce()
    {
        BeginSeason();
        DataEntityManager.Instance.LoadReadingRewards().ForEach(static row => row.Cost = 10);
        Player.SpendDecentHat(35, true, null, null, ItemUseSource.use_exchange);
        screen.World.WaitUntil(static () => Player.Diamond == 15);
        Open<UIPopReadingRewardIncreaseLevel>();
        using (TestServer.LoseReplies())
        {
            screen.Tap<UIPopReadingRewardIncreaseLevel>("Buy");
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        screen.World.WaitUntil(static () => Player.Diamond == 5);
        Assert.Equal(0, Player.ReadingRewardLevel);
        Scenes.FindFirst<UIPopCommonWarningMin>()!.Close();
        screen.Run(0.5f);
        screen.Tap<UIPopReadingRewardIncreaseLevel>("Buy");
        screen.World.WaitUntil(static () => Player.ReadingRewardLevel == 1);
        Assert.Equal(5, Player.Diamond);
    }

    /// <summary>After a lost answer the counter still shows 50 of the 10 diamonds.</summary>
    [Fact]
    public void WhoCanNoLongerPayHearsSo()
    {
        var isOver = false;
        using (TestServer.LoseReplies())
        {
            Player.SpendDecentHat(40, true, null, () => isOver = true, ItemUseSource.use_exchange);
            screen.World.WaitUntil(() => isOver);
        }
        isOver = false;
        Player.SpendDecentHat(30, true, null, () => isOver = true, ItemUseSource.use_exchange);
        screen.World.WaitUntil(() => isOver);
        Assert.True(UITipCache.Instance.IsShowingTips);
    }

    /// <summary>The server is ahead: the season's table comes with the next download.</summary>
    [Fact]
    public void APassWithoutLevelsCanBeLookedAt()
    {
        BeginSeason(plan: 99);
        UISubviewReadingReward.OpenAsPopup();
        screen.Run(0.8f);
        screen.Save("reading_pass_empty");
        screen.Tap<UISubviewReadingReward>("Add");
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopReadingRewardIncreaseLevel>());
        Scenes.FindFirst<UISubviewReadingReward>()!.Close();
        screen.Run(1);
        Assert.Null(Scenes.FindFirst<UISubviewReadingReward>());
    }

    /// <param name="later">Seasons after the present one.</param>
    private static void BeginSeason(int later = 0, int plan = 1)
    {
        var now = TimeUtil.MilliTimestamp;
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = SeasonOfToday + later, StartTime = now - 86_400_000, EndTime = now + 12 * 86_400_000L, BonusPlan = plan });
        Player.RefreshNewReadingRewardActive();
    }

    private void Open<T>() where T : UIBaseAnimationView
    {
        WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!.Open();
        screen.Run(0.5f);
    }

    private void Pay<T>(string button) where T : Component
    {
        // Whoever turns pages with Enter must not buy.
        screen.World.Host.Press(Key.Enter);
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopDeviceStore>());
        screen.Tap<T>(button);
        screen.Run(0.5f);
        screen.World.Host.Press(Key.Enter);
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        screen.Run(0.5f);
    }
}
