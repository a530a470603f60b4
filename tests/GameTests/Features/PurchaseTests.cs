using Fablet.Engine;
using Quorvel;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class PurchaseTests : IDisposable
{
    private const string Diamonds = "fablet.diamonds1200", Nobody = "http://127.0.0.1:9";
    private const string Saves = "LocalStorage", StoreName = "store_purchases.json";
    private const int Bought = 1200;

    private readonly LobbyScreen screen = new();

    public PurchaseTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 35, AssetModule = new AssetModule { Diamond = 20 } });
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static OrvaneIAPUtility Store => OrvaneIAPUtility.Instance;

    private static string StoreFile => Path.Combine(Storage.PersistentFolder, StoreName);

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    /// <summary>The program ends so many frames after the player has paid, with what is on the disk by then. -1: before the game hears of it.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(6), InlineData(7), InlineData(8), InlineData(10), InlineData(60)]
    public void AfterACrashTheGoodsComeOnce(int frames)
    {
        var before = Balance();
        var left = Path.Combine(screen.World.Folder, "left");
        Player.SaveLocal();
        LocalStorage.Flush();
        if (frames < 0)
            DieOnDelivery(left);
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.Any(static order => order.Status != IAPState.BeginPurchase));
        for (var i = 0; i < frames; i++)
            screen.World.Host.Step();
        if (frames >= 0)
            screen.Leave(left);

        StartAgain(left);
        Assert.Equal(before + Bought, Balance());
        Assert.DoesNotContain(Orders, static order => order.Status != IAPState.BeginPurchase);
        Assert.Equal((999, 1), (Player.TotalPayAmount, Player.TotalPayTimes));
        if (frames < 0)
            Assert.EndsWith("Diamonds × 1,200", UserDataManager.Instance.FakeMail![^1].LanguageContentDict!["En"].Description);
    }

    [Fact]
    public void TheMailAboutALatePurchaseNamesAllThatCame()
    {
        var goods = new PurchaseGoods(new IAPData { OrderID = "1", ProductId = "fablet.puzzle_1", Tokens = [] });
        Assert.Equal("Puzzle coins × 40\nDiamonds × 60\nCoins × 6,000", goods.Describe([.. goods.Items(), new(Item.Coin, 6000)], ELanguageCode.En));
    }

    /// <summary>So that the game can be closed between paying and checking.</summary>
    [Fact]
    public void ATesterCanHoldAPaidOrder()
    {
        var before = Balance();
        GameCheat.IsPurchaseWait = true;
        Buy("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        screen.Run(0.5f);
        Assert.Equal(IAPState.FinishPurchase, Assert.Single(Orders).Status);
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.World.WaitUntil(static () => Orders.Count == 0);
        Assert.Equal(before + Bought, Balance());
    }

    /// <summary>The program ends before it hears of the payment, and then somebody else logs in first.</summary>
    [Fact]
    public void TheGoodsWaitForWhoPaid()
    {
        var before = Balance();
        var left = Path.Combine(screen.World.Folder, "left");
        Player.SaveLocal();
        LocalStorage.Flush();
        DieOnDelivery(left);
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.Any(static order => order.Status != IAPState.BeginPurchase));

        GameServerAddress.Current = server;
        screen.StartAgain(left);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 36 });
        Store.Touch();
        screen.World.WaitUntil(static () => Store.isSuccessInited);
        screen.Run(0.5f);
        Assert.Equal((0, 0), (Player.TotalPayTimes, Orders.Count));

        GameWorld.LogIn(new SimplePlayerModel { UserId = 35 });
        Store.CheckVIPProducts();
        screen.World.WaitUntil(static () => Player.TotalPayTimes == 1 && Orders.Count == 0);
        Assert.Equal(before + Bought, Balance());
    }

    /// <summary>
    /// One player, who has no luck: the program ends at any moment of every purchase, and now and then the server is away, its replies get lost,
    /// or the disk takes nothing for a while. Between two purchases he spends and wins diamonds, and the program ends there, too.
    /// </summary>
    [Fact]
    public void WhatWasPaidComesOnceHoweverOftenThingsFail() => LiveThrough(crashes: 30);

    [Fact(Explicit = true)]
    public void SoItDoesTwoHundredTimes() => LiveThrough(crashes: 200);

    private void LiveThrough(int crashes)
    {
        var random = new Random(35);
        Balance();
        var purchases = 0;
        for (var crash = 1; crash <= crashes; crash++)
        {
            BeginSeason();
            var left = Path.Combine(screen.World.Folder, $"left{crash}");
            if (crash % 3 == 0)
                PayOrWin(crash, random, left);
            else
                BuyOne(++purchases, random, left);
        }
    }

    private void BuyOne(int purchase, Random random, string left)
    {
        var goods = Shelf[random.Next(Shelf.Length)];
        var (before, countBefore) = (Balance(), goods.Count());
        Player.SaveLocal();
        LocalStorage.Flush();
        var trouble = random.Next(7);
        if (trouble == 0)
            GameServerAddress.Current = Nobody;
        using var lost = trouble == 1 ? TestServer.LoseReplies() : null;
        if (trouble == 2)
            DieOnDelivery(left);
        var refused = trouble switch { 3 or 4 => Saves, 5 => StoreName, _ => null };
        if (refused is not null)
            RefuseOnDelivery(refused);
        Buy("Pay", goods.Product, goods.Extra);
        screen.World.WaitUntil(static () => Orders.All(static order => order.Status != IAPState.BeginPurchase));
        if (trouble == 4)
        {
            screen.Run(random.NextSingle() / 4);
            TakeAgain(Saves, Storage.PersistentFolder);
            Player.SaveLocal();
        }
        if (trouble != 2)
            Die(random, left);
        if (trouble is 3 or 5)
        {
            TakeAgain(refused!, Storage.PersistentFolder);
            TakeAgain(refused!, left);
        }
        lost?.Dispose();
        StartAgain(left);
        Assert.Equal((purchase, goods.Product, before + goods.Diamonds, countBefore + goods.Adds), (purchase, goods.Product, Balance(), goods.Count()));
        Assert.Equal(purchase, Player.TotalPayTimes);
        Assert.DoesNotContain(Orders, static order => order.Status == IAPState.Failed);
    }

    /// <summary>What the game doesn't show as done after the crash, the player does again.</summary>
    private void PayOrWin(int number, Random random, string left)
    {
        var name = $"{number}";
        var (diamonds, act) = ((int, Action))(random.Next(4) switch
        {
            0 => (-3, () => Player.SpendDecentHatInStory(3, "S001", 1, name, "A", false, _ => Note(), null)),
            1 => (-2, () => Player.SpendDecentHat(2, true, _ => Note(), null, ItemUseSource.use_exchange)),
            2 => (4, () => Player.AddItems([new ItemGroup(Item.Diamond, 4)], true, name, (_, _, _) => Note(), null, ItemSource.res_task, -1)),
            _ => (-5, () => Player.PayForImages(5, name, (done, failed) => RequestManager.Instance.PurchasePlayerImageComponents("Model_1", (name, 5), null, null, [], null,
                reply => done(reply.AssetModule), failed), Note, null)),
        });
        var before = Balance();
        Player.SaveLocal();
        LocalStorage.Flush();
        act();
        Die(random, left);
        StartAgain(left);
        if (Player.GetStorePayTimes(name) == 0)
        {
            // A real start knows the balance.
            Balance();
            act();
            screen.World.WaitUntil(() => Player.GetStorePayTimes(name) > 0);
        }
        Assert.Equal((number, before + diamonds), (number, Balance()));

        void Note() => Player.AddStorePayTimes(name);
    }

    private void Die(Random random, string left)
    {
        for (var frames = random.Next(14); frames > 0; frames--)
            screen.World.Host.Step();
        screen.Leave(left);
    }

    [Theory]
    [InlineData("Cancel", 0)]
    [InlineData("Decline", 0)]
    [InlineData("Later", 1)]
    public void WithoutAPaymentNothingComes(string button, int ordersLeft)
    {
        var before = Balance();
        Buy(button);
        screen.Run(1);
        Assert.Equal(before, Balance());
        Assert.Equal(ordersLeft, Orders.Count);
        Assert.False(Store.IsDealingIAPs);
    }

    /// <summary>The player hears that it failed, and may buy it again.</summary>
    [Fact]
    public void WhatTheStoreCannotKeepNeverComes()
    {
        var before = Balance();
        var inTheWay = Directory.CreateDirectory(StoreFile);
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.Count == 0);
        inTheWay.Delete();
        Store.CheckVIPProducts();
        screen.Run(1);
        Assert.Equal((before, 0), (Balance(), Player.TotalPayTimes));
    }

    [Fact]
    public void WhatTheStoreCannotReadNowItReadsLater()
    {
        File.WriteAllText(StoreFile, "[]");
        using (File.Open(StoreFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Store.Touch();
            screen.Run(0.5f);
            Assert.False(Store.isSuccessInited);
        }
        Store.RetryInitPurchase();
        screen.World.WaitUntil(static () => Store.isSuccessInited);
        Assert.True(File.Exists(StoreFile));
    }

    /// <summary>The journal can't be saved: a crash must not take the purchase along.</summary>
    [Fact]
    public void WhatTheDiskRefusesTheStoreStillRemembers()
    {
        var before = Balance();
        RefuseOnDelivery(Saves);
        TamberEventManager.AddListener<PurchaseSuccessEvent>(static _ => GameServerAddress.Current = Nobody);
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.All(static order => order.Status != IAPState.BeginPurchase));
        var left = Path.Combine(screen.World.Folder, "left");
        screen.Leave(left);
        TakeAgain(Saves, Storage.PersistentFolder);
        TakeAgain(Saves, left);

        StartAgain(left);
        screen.World.WaitUntil(static () => Player.TotalPayTimes == 1 && Orders.Count == 0);
        Assert.Equal(before + Bought, Balance());
    }

    /// <summary>
    /// The goods are there before the journal can be saved, or before the store can note that it forgets the purchase. The program ends as soon as
    /// the disk is well again, or goes on.
    /// </summary>
    [Theory]
    [InlineData(Saves, true), InlineData(Saves, false)]
    [InlineData(StoreName, true), InlineData(StoreName, false)]
    public void WhatTheDiskTakesLateIsBookedOnce(string refused, bool endsAtOnce)
    {
        var before = Balance();
        RefuseOnDelivery(refused);
        Buy("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        screen.Run(0.5f);
        TakeAgain(refused, Storage.PersistentFolder);
        Assert.False(IsForgotten());
        Player.SaveLocal();
        LocalStorage.Flush();
        if (!endsAtOnce)
        {
            // The store itself tries again only when it is asked.
            if (refused == StoreName)
                Store.CheckVIPProducts();
            screen.World.WaitUntil(IsForgotten);
        }
        var left = Path.Combine(screen.World.Folder, "left");
        screen.Leave(left);

        StartAgain(left);
        screen.World.WaitUntil(IsForgotten);
        screen.World.Run(Store.IAPController.CrCheckIAPDic());
        Assert.Equal((before + Bought, 1, 0), (Balance(), Player.TotalPayTimes, Orders.Count));
    }

    /// <summary>The program has ended before the store could forget a purchase, and at the next start the store can't be read at first.</summary>
    [Fact]
    public void WhatComesBeforeTheStoreOpensIsBookedOnce()
    {
        var before = Balance();
        RefuseOnDelivery(Saves);
        TamberEventManager.AddListener<PurchaseSuccessEvent>(static _ => GameServerAddress.Current = Nobody);
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.All(static order => order.Status != IAPState.BeginPurchase));
        TakeAgain(Saves, Storage.PersistentFolder);
        Player.SaveLocal();
        LocalStorage.Flush();
        var left = Path.Combine(screen.World.Folder, "left");
        screen.Leave(left);

        GameServerAddress.Current = server;
        screen.StartAgain(left);
        screen.World.Device.Elapsed += 1000;
        Assert.Equal((1, false), (Orders.Count, IsForgotten()));
        using (File.Open(StoreFile, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Store.Touch();
            screen.World.Run(Store.IAPController.CrCheckIAPDic());
            Assert.Equal((false, 1), (Store.isSuccessInited, Player.TotalPayTimes));
        }
        Store.RetryInitPurchase();
        screen.World.WaitUntil(IsForgotten);
        screen.World.Run(Store.IAPController.CrCheckIAPDic());
        Assert.Equal((before + Bought, 1, 0), (Balance(), Player.TotalPayTimes, Orders.Count));
    }

    [Fact]
    public void WhileNobodyCanCheckAPurchaseThePlayerMayAskAgain()
    {
        var before = Balance();
        TestServer.IsStoreAway = true;
        Buy("Pay");
        AskAgain();
        TestServer.IsStoreAway = false;
        AskAgain();
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Assert.Equal((before + Bought, 0, false), (Balance(), Orders.Count, FullScreenLock.IsLocked));

        void AskAgain()
        {
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
            screen.Run(0.5f);
            screen.Save("purchase_unchecked");
            Assert.False(FullScreenLock.IsLocked);
            screen.Tap<UIPopCommonWarningMin>("SingleOk");
            screen.Run(0.5f);
        }
    }

    /// <summary>The next lobby settles the order, whether the question went with its scene or still waits there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AQuestionAboutTheLineHoldsNothingUp(bool waits)
    {
        var before = Balance();
        using (TestServer.LoseReplies())
        {
            Buy("Pay");
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        if (!waits)
            WindowManager.Instance!.DestroyAllWindow();
        screen.Run(0.5f);
        var settling = OrvaneSceneDirector.Instance.StartRoutine(Store.IAPController.CrCheckIAPDic())!;
        if (waits)
            screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.World.WaitUntil(() => settling.IsDone);
        Assert.Equal((before + Bought, 0, false), (Balance(), Orders.Count, FullScreenLock.IsLocked));
    }

    [Theory]
    [InlineData("used before")]
    [InlineData("changed")]
    [InlineData("of another player")]
    public void ABadReceiptIsRefusedAndThePlayerIsTold(string receipt)
    {
        var before = Balance();
        Buy("Pay");
        screen.World.WaitUntil(static () => Orders.Any(static order => order.Status != IAPState.BeginPurchase));
        var used = new Dictionary<string, string>(Orders.Single().Tokens);
        screen.World.WaitUntil(static () => Orders.Count == 0);

        screen.World.Device.Elapsed += 1000;
        if (receipt == "changed")
            foreach (var token in used.Keys)
                used[token] = used[token].Replace(used["transactionId"], Guid.NewGuid().ToString("N"));
        if (receipt == "of another player")
        {
            Scenes.FindFirst<UIPopCommonReward>()?.Close();
            GameWorld.LogIn(new SimplePlayerModel { UserId = 36 });
            GameServerAddress.Current = null;
            before = Balance() - Bought;
        }
        var order = Store.IAPController.NewOrder(Diamonds, used);
        order.Status = IAPState.FinishPurchase;
        Player.SetIAPData(order);
        Store.Verify(order, isReissue: false);
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMax>() is not null);
        screen.Run(1);
        screen.Save("purchase_refused");
        Assert.Equal(IAPState.Failed, order.Status);
        Assert.Equal(before + Bought, Balance());
    }

    /// <summary>What differs in how it is given.</summary>
    private static readonly Goods[] Shelf =
    [
        new(Diamonds, Bought, static () => 0, 0),
        new("fablet.puzzle_1", 60, static () => Player.PuzzleCoin, 40),
        new("fablet.diamondcard", 300, static () => Player.TotalDiamondCardTimes, 1),
        new("fablet.daypass", 0, static () => Player.DayPasses.GetValueOrDefault("S001")?.Duration ?? 0, 86_364, new() { ["DayPassStoryCode"] = "S001" }),
        new("fablet.secret_box", 80, static () => Player.SecretBoxEvent.OpenBoxCount, 1),
        new("fablet.piggybank", 70, static () => 0, 0, new() { ["PiggyBankActivityID"] = "", ["PiggyBankDiamonds"] = "70" }),
        new("fablet.readinglicense", 100, static () => Player.GetStorePayTimes("ReadingLicense"), 1, new() { ["ReadingLicenseId"] = "1" }),
    ];

    /// <param name="Product">By its name in the store.</param>
    /// <param name="Count">Of what comes beside the diamonds.</param>
    private sealed record Goods(string Product, int Diamonds, Func<long> Count, long Adds, Dictionary<string, string>? Extra = null);

    private static void BeginSeason() => Player.InitReadingLicenseModel(new ReadingLicenseModel { Id = 1, EndTime = long.MaxValue, BonusPlan = 1 });

    private static Dictionary<string, IAPData>.ValueCollection Orders => Player.VerifyIAPDic.Values;

    /// <summary>What the server says, which costs it a diamond.</summary>
    private int Balance()
    {
        int? balance = null;
        Player.AddItemCount(Item.Diamond, 1, true, count => balance = count, null, ItemSource.res_purchase);
        screen.World.WaitUntil(() => balance is not null);
        server = GameServerAddress.Current;
        return balance!.Value - ++asked;
    }

    private int asked, starts;
    private string? server;

    /// <summary>Before anything of the delivery is saved. The dead ask the server for nothing more.</summary>
    private void DieOnDelivery(string left)
    {
        TamberEventManager.AddListener<PurchaseSuccessEvent>(_ =>
        {
            screen.Leave(left);
            GameServerAddress.Current = Nobody;
        });
    }

    /// <summary>The store has nothing to deliver again.</summary>
    private static bool IsForgotten() => File.ReadAllText(StoreFile) == "[]";

    /// <summary>As soon as the store delivers, this folder or file of the saves can't be written any more.</summary>
    private static void RefuseOnDelivery(string name) => TamberEventManager.AddListener<PurchaseSuccessEvent>(_ =>
    {
        LocalStorage.Flush();
        var path = Path.Combine(Storage.PersistentFolder, name);
        Directory.Move(path, path + "Away");
        if (name == Saves)
            File.WriteAllText(path, "a file where the folder should be");
        else
            Directory.CreateDirectory(path);
    });

    private static void TakeAgain(string name, string folder)
    {
        // No worker is trying meanwhile.
        LocalStorage.Flush();
        var path = Path.Combine(folder, name);
        if (Directory.Exists(path))
            Directory.Delete(path);
        File.Delete(path);
        Directory.Move(path + "Away", path);
    }

    /// <summary>As the lobby does after a crash, with what that left on the disk.</summary>
    private void StartAgain(string folder)
    {
        GameServerAddress.Current = server;
        screen.StartAgain(folder);
        // The clock of the test begins anew each time.
        screen.World.Device.Elapsed += 1000 * ++starts;
        BeginSeason();
        Store.Touch();
        screen.World.WaitUntil(static () => Store.isSuccessInited);
        screen.World.Run(Store.IAPController.CrCheckIAPDic());
        screen.World.WaitUntil(static () => Orders.All(static order => !Store.IsRunning(order.OrderID!)));
    }

    private void Buy(string button, string product = Diamonds, Dictionary<string, string>? extra = null)
    {
        Store.Touch();
        screen.World.WaitUntil(static () => Store.isSuccessInited);
        Store.ProcessShopPackPayment(product, PayOrigin.Lobby_Store, extra);
        screen.Run(0.5f);
        screen.Save("device_store");
        screen.Tap<UIPopDeviceStore>(button);
    }
}
