using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>
/// All that can be bought on one day, with the project's own tables: in May 2031 the 70th round is in its second week, and two weeks later boxes
/// are on sale in place of the piggy bank.
/// </summary>
public sealed class EventPurchaseTests : IDisposable
{
    private const long MillisPerDay = 86_400_000;

    private static readonly DateTime Day = new(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc), FirstSeason = new(2026, 1, 5, 0, 0, 0, DateTimeKind.Utc);

    private readonly LobbyScreen screen = new();
    private int starts;

    public EventPurchaseTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        // The clock goes back by years.
        screen.World.Device.Elapsed += 10 * 366 * MillisPerDay;
    }

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static OrvaneIAPUtility Store => OrvaneIAPUtility.Instance;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    /// <summary>The store asks somebody first, who agrees while the game is closed. Then all of it comes with the start, before any event was looked at.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(14)]
    public void WhatIsApprovedLaterIsWorthTheSame(int days)
    {
        BuyAll(410 + days, Day.AddDays(days), "Pay");
        Buy("Pay", Subscribe);
        var atOnce = Owned();
        BuyAll(411 + days, Day.AddDays(days), "Later");
        Buy("Later", Subscribe);
        Assert.NotEqual(atOnce, Owned());
        StartAgain(Day.AddDays(days));
        Assert.Equal(atOnce, Owned());

        static void Subscribe() => Store.ProcessShopPackPayment("fablet.vipcard", PayOrigin.Lobby_Store);
    }

    /// <summary>For one start each, before and after: in other seasons and rounds, and between two of them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(14)]
    public void AWrongClockTakesNothingAndSellsNothingTwice(int days)
    {
        var today = Day.AddDays(days);
        BuyAll(430 + days, today, "Pay");
        var before = Owned();
        foreach (var wrong in (int[])[-1900, -30, -12, 13, 35, 400])
        {
            StartAgain(today.AddDays(wrong));
            StartAgain(today);
            Assert.Equal([$"{wrong} days", .. before], [$"{wrong} days", .. Owned()]);
        }
    }

    /// <summary>Bought in one season, and delivered while the clock shows another one.</summary>
    [Fact]
    public void WhatIsDeliveredUnderAWrongClockIsThereWhenItIsRight()
    {
        BuyAll(450, Day, "Pay");
        var atOnce = Owned();
        BuyAll(451, Day, "Later");
        StartAgain(Day.AddDays(100));
        StartAgain(Day);
        Assert.Equal(atOnce, Owned());
    }

    /// <summary>In the round before they would only be worth a few diamonds.</summary>
    [Fact]
    public void PuzzleCoinsThatComeLateAreForThePuzzleThatRuns()
    {
        BuyAll(460, Day, "Later");
        StartAgain(Day.AddDays(28));
        Assert.Equal((40, 0), (Player.PuzzleCoin, Player.JigsawPuzzleFakeMail?.Count ?? 0));
    }

    private void BuyAll(int user, DateTime today, string answer)
    {
        GameServerAddress.Current = null;
        GameWorld.LogIn(new SimplePlayerModel { UserId = user, AssetModule = new AssetModule { Diamond = 20, LatestTicketRecoveryTime = int.MaxValue } });
        Begin(today);
        Store.CheckVIPProducts();
        OpenLobby();
        var isBankFull = Activities.IsPiggyBankActive();
        Buy(answer, () => Activities.BuyLimitedPack(PayOrigin.Lobby_Other));
        if (isBankFull)
            Buy(answer, () => Activities.BuyPiggyBank(PayOrigin.Lobby_Other));
        else
            Buy(answer, () => Activities.BuySecretBox(PayOrigin.Lobby_Other, Activities.SecretBoxPurchaseId!));
        if (Activities.IsPuzzleActive())
            Buy(answer, () => Activities.BuyPuzzlePack(PayOrigin.Lobby_Other, 0));
        Buy(answer, () => Activities.BuyReadingLicense(PayOrigin.Lobby_Other));
        Buy(answer, () => Store.ProcessShopPackPayment("fablet.daypass", PayOrigin.Lobby_Other, new() { ["DayPassStoryCode"] = "S001" }));
        foreach (var product in (string[])["fablet.diamondcard", "fablet.tickets5", "fablet.diamonds550", "fablet.welcome_pouch"])
            Buy(answer, () => Store.ProcessShopPackPayment(product, PayOrigin.Lobby_Store));
    }

    private void Buy(string answer, Action begin)
    {
        screen.World.Device.Elapsed += 1000;
        begin();
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>(answer);
        screen.Run(0.5f);
        screen.World.WaitUntil(() => answer == "Later" || Player.VerifyIAPDic.Values.All(static order => Player.ReceiptDone(order.OrderID)));
        WindowManager.Instance!.DestroyAllWindow();
        screen.Run(0.1f);
    }

    private void StartAgain(DateTime today)
    {
        Player.SaveLocal();
        LocalStorage.Flush();
        screen.StartAgain();
        Begin(today);
        screen.World.WaitUntil(static () => Player.VerifyIAPDic.Values.All(static order => !Store.IsRunning(order.OrderID!)));
        OpenLobby();
        screen.Run(0.5f);
        screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
    }

    /// <summary>What the start-up does. Orders are named by the time.</summary>
    private void Begin(DateTime today)
    {
        screen.World.Device.Elapsed += (long)(today.AddMinutes(++starts) - TimeUtil.UtcNow).TotalMilliseconds;
        var season = (int)(today - FirstSeason).TotalDays / 28;
        var start = new DateTimeOffset(FirstSeason.AddDays(season * 28)).ToUnixTimeMilliseconds();
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = season + 1, StartTime = start, EndTime = start + 28 * MillisPerDay - 1000, BonusPlan = season % 2 + 1 });
        // Every box holds the same.
        DataEntityManager.Instance.ActivitySecretBox.ForEach(static row => row.RandomRewardPercentage = [1]);
        Store.Touch();
        screen.World.WaitUntil(static () => Store.isSuccessInited);
        screen.Run(0.1f);
    }

    private static void OpenLobby()
    {
        Player.RefreshNewReadingRewardActive();
        Activities.CheckPiggyBankState(isPop: false);
        Activities.CheckLimitedPackState();
        Activities.CheckLimitedProgressPackState();
        Activities.CheckPuzzleEventState();
        Activities.CheckSecretBoxState();
    }

    /// <summary>What the player has, and what is still on sale.</summary>
    private string[] Owned()
    {
        (int, int, int)? purse = null;
        Player.RequestAddItems(0, 0, 0, "", -1, (diamonds, tickets, coins) => purse = (diamonds, tickets, coins), null);
        screen.World.WaitUntil(() => purse is not null);
        var wardrobe = string.Join(' ', Enum.GetValues<UserImagePart>().SelectMany(static part => (DataEntityManager.Instance.GetUserImageInfoList(part) ?? [])
            .Where(row => UserImageManager.Instance.HasLock(row) && UserImageManager.Instance.IsOwned(row, part))).Select(static row => row.ID));
        return $"""
            diamonds, tickets, coins: {purse}; paid and given: {Player.PayDiamond} {Player.FreeDiamond}
            clothes: {wardrobe}
            limited pack on sale: {Activities.IsLimitedPackActive()}; stage of offers: {Player.DisposableProcess} {Player.IsPackageBought}
            piggy bank on sale: {Activities.IsPiggyBankActive()}; boxes: {Player.SecretBoxEvent.OpenBoxCount}
            puzzle: {Player.PuzzleCoin} coins, {string.Join(' ', Player.PuzzleEventShopBuyRecord)} bought, {Player.JigsawPuzzleFakeMail?.Count ?? 0} mails
            reading pass: {Player.ReadingRewardIsAdvanced}; subscription: {Player.HasSubscriptionRights}; progress: {(Activities.IsLimitedProgressPackActive() ? Player.LimitedProgressPackEvent.PurchaseDiamondAmount : 0)}
            day pass: {Player.DayPasses.GetValueOrDefault("S001")?.Duration}; cards: {Player.TotalDiamondCardTimes}; payments: {Player.TotalPayTimes} {Player.TotalPayAmount}
            """.Split('\n');
    }
}
