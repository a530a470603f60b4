using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class PaymentTests : IDisposable
{
    private static readonly DateTime Noon = new(2031, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly GameWorld world = new();

    public PaymentTests() => GameWorld.LogIn();

    public void Dispose() => world.Dispose();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    [Fact]
    public void AnOrderIsKeptUntilItIsSettledAlsoOverARestart()
    {
        Player.SetIAPData(new IAPData { OrderID = "1", ProductId = "pack", UpdateTime = 5, Status = IAPState.FinishPurchase });
        Player.SetIAPData(new IAPData { OrderID = "2", ProductId = "pack", UpdateTime = 9 });
        Player.SetIAPData(new IAPData { OrderID = "3", ProductId = "card", UpdateTime = 12 });
        Player.SetIAPState("1", IAPState.Verified);
        world.Restart();
        GameWorld.LogIn();

        Assert.Equal((true, true), (Player.ReceiptDone("1"), Player.ReceiptWaiting("1")));
        Assert.Equal(("1", "2", null), (Player.GetIAPData("1", "pack")!.OrderID, Player.GetIAPData("3", "pack")!.OrderID, Player.GetIAPData(null, "hat")));
        Player.RemoveIAPData("1");
        Assert.Equal((IAPState.End, true, false), (Player.GetIAPState("1"), Player.ReceiptDone("1"), Player.ReceiptWaiting(null)));
    }

    /// <summary>The server missed the last upload, and another device has played since.</summary>
    [Fact]
    public void WhatWasPaidForStaysWhicheverDevicePlaysNext()
    {
        Player.SetIAPData(new IAPData { OrderID = "1", ProductId = "pack", Status = IAPState.FinishPurchase });
        Player.PurchaseDiamondCard();
        Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 8 });
        Player.AddReadingRewardLicense(8);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 7 }, isServerRight: true);
        // The lobby begins the season.
        Player.RefreshNewReadingRewardActive();
        Assert.Equal((true, true, true), (Player.ReceiptWaiting("1"), Player.IsDiamondCardActive, Player.ReadingRewardIsAdvanced));
    }

    /// <summary>The answer has come, and the program ends before the next save: the player must not pay again.</summary>
    [Fact]
    public void WhatWasPaidForIsOnTheDiskAsSoonAsTheAnswer()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 8, AssetModule = new AssetModule { Diamond = 5 } });
        world.Host.Step();
        Player.SpendDecentHat(5, true, static _ => Player.AddStorePayTimes("a level"), null, ItemUseSource.use_exchange);
        world.WaitUntil(static () => Player.GetStorePayTimes("a level") == 1);
        LocalStorage.Flush();
        Assert.Equal(1, Player.GetLocalPlayerModel(LocalPlayerData.Create(8)).PaymentModule.StorePayTimes.GetValueOrDefault("a level"));
    }

    [Fact]
    public void PaymentsAddUpByDay()
    {
        foreach (var (cents, hours) in new[] { (499, 0L), (199, 11), (999, 2) })
        {
            world.Device.Elapsed += hours * 3_600_000;
            Player.AddTotalPayAmount(cents);
            Player.SetLatestPaidTime();
        }
        Assert.Equal((1697, 499, 999, 2), (Player.TotalPayAmount, Player.FirstPayAmount, Player.MaxSinglePayAmount, Player.TotalPayDays));
        Assert.Equal((Noon, Noon.AddHours(13)), (Player.FirstPayTime, Player.LatestPaidTime));
    }

    [Fact]
    public void ANewDayBeginsWithoutPayments()
    {
        Player.AddTotalPayAmount(499);
        Player.UpdateStatusHistory();
        Assert.Equal(0, Player.DailyPayAmount);
    }

    /// <summary>Bought diamonds go first, and bought and given ones always make up the balance, wherever it changed.</summary>
    [Theory]
    [InlineData(15, 5, 10, 7, 0, 8, 5, 2)]
    [InlineData(3, 5, 1, 1, 0, 2, 0, 1)]
    [InlineData(12, 5, 1, 6, 0, 6, 5, 1)]
    public void BoughtDiamondsGoFirst(int balance, int bought, int given, int price, int boughtLeft, int givenLeft, int boughtSpent, int givenSpent)
    {
        Player.SetItemCount(Item.Diamond, balance, false);
        Player.AddPayDiamond(bought);
        Player.AddFreeDiamond(given);
        var left = -1;
        Player.SpendDecentHat(price, true, diamonds => left = diamonds, null, ItemUseSource.use_exchange);
        world.WaitUntil(() => left >= 0);
        Assert.Equal((balance - price, boughtLeft, givenLeft), (left, Player.PayDiamond, Player.FreeDiamond));
        Assert.Equal((boughtSpent, givenSpent), (Player._CostPayDiamond, Player._CostFreeDiamond));
    }

    /// <summary>A choice is paid and nobody hears of it. Then comes a gift, and the reader taps again.</summary>
    [Fact]
    public void BoughtAndGivenDiamondsMakeUpTheBalanceAlsoAfterALostAnswer()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 115, AssetModule = new AssetModule { Diamond = 30 } });
        Player.AddPayDiamond(30);
        var isOver = false;
        using (TestServer.LoseReplies())
            Wait(() => Player.SpendDecentHatInStory(20, "S001", 1, "door", "A", false, null, End));
        Wait(() => Player.AddDiamond(5, true, _ => End(), null, ItemSource.res_mail));
        Assert.Equal((15, 15), (Player.Diamond, Player.PayDiamond + Player.FreeDiamond));
        Wait(() => Player.RecallPaidChoice(20, "S001", 1, "door", "A", End, static () => { }));
        Assert.Equal((15, 15, 20), (Player.Diamond, Player.PayDiamond + Player.FreeDiamond, Player._CostPayDiamond + Player._CostFreeDiamond));

        void End() => isOver = true;

        void Wait(Action ask)
        {
            isOver = false;
            ask();
            world.WaitUntil(() => isOver);
        }
    }

    /// <param name="asks">The player asks for something else at once. Otherwise the game soon looks how things stand.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AGiftWhoseAnswerWasLostShowsAllTheSame(bool asks)
    {
        var shown = new List<Item>();
        TamberEventManager.AddListener<UpdateStatusCount>(change => shown.Add(change.Type));
        using (TestServer.LoseReplies())
        {
            var isLost = false;
            Player.AddDiamond(5, true, null, () => isLost = true, ItemSource.res_mail);
            world.WaitUntil(() => isLost);
            // The first looks find no way either.
            world.Host.Run(asks ? 0 : 30);
        }
        if (asks)
            Player.AddTicket(1, 0, true, null, null);
        world.WaitUntil(() => shown.Count == (asks ? 2 : 1));
        Assert.Equal((5, asks ? 1 : 0), (Player.Diamond, Player.Ticket));
        Assert.Equal(asks ? [Item.Diamond, Item.Ticket] : [Item.Diamond], shown);

        // The next try brings no others, and they count once.
        var balance = 0;
        Player.AddDiamond(5, true, diamonds => balance = diamonds, null, ItemSource.res_mail);
        world.WaitUntil(() => balance > 0);
        Assert.Equal((5, 5), (balance, Player.FreeDiamond));
    }

    /// <summary>Such as for another language.</summary>
    [Fact]
    public void WhatWasAskedForComesAlsoWhenTheGameBeginsAnewMeanwhile()
    {
        var balance = 0;
        Player.AddDiamond(5, true, diamonds => balance = diamonds, () => balance = -1, ItemSource.res_mail);
        GameWorld.LogIn();
        world.WaitUntil(() => balance != 0);
        Assert.Equal((5, 5), (balance, Player.Diamond));
    }

    [Fact]
    public void ADiamondCardGoesOnFromTheOneThatRuns()
    {
        Assert.False(Player.IsDiamondCardActive);
        Player.PurchaseDiamondCard();
        Assert.Equal((Noon.Date.AddDays(31), true), (Player.DiamondCardExpireTime, Player.IsDiamondCardActive));
        Player.PurchaseDiamondCard();
        Assert.Equal((Noon.Date.AddDays(61), 2), (Player.DiamondCardExpireTime, Player.TotalDiamondCardTimes));
        world.Device.Elapsed += 61L * 24 * 3_600_000;
        Assert.False(Player.IsDiamondCardActive);
    }

    [Fact]
    public void TheStoredSubscriptionCountsUntilTheServerHasBeenAsked()
    {
        (Player.LastSubscriptionTime, Player.ExpireSubscriptionTime) = (Noon.AddDays(-3).Ticks, Noon.AddDays(4).Ticks);
        Assert.True(Player.HasSubscriptionRights);
        Player.IsSubscriptionVerified = true;
        Assert.False(Player.HasSubscriptionRights);
        Player.SubscriptionCardState = Player.IsYearVipCardOn = true;
        Assert.True(Player.HasYearSubscriptionRights);

        GameWorld.LogIn(new SimplePlayerModel { UserId = 8 });
        Assert.False(Player.HasSubscriptionRights || Player.IsYearVipCardOn || Player.IsSubscriptionVerified);
    }
}
