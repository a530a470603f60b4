using System.Numerics;
using Fablet.Engine;
using Quorvel;
using Quorvel.Activities;
using Quorvel.Analytics;
using Quorvel.Config;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

/// <summary>The 70th jigsaw, which runs in May 2031.</summary>
public sealed class JigsawTests : IDisposable
{
    private const string First = "Lighthouse";

    private readonly LobbyScreen screen = new();

    public JigsawTests()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 114, AssetModule = new AssetModule { LatestTicketRecoveryTime = new DateTimeOffset(2031, 5, 1, 12, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds() } });
        ActivitiesManager.Instance.CheckPuzzleEventState();
        Player.SetPuzzleCoinData(130, true, "", false);
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static UIPopPuzzleView Board => Scenes.FindFirst<UIPopPuzzleView>()!;

    private static List<int> Placed => Player.GetPuzzleActivityDataByName(First)!.CompletePartId ?? [];

    public void Dispose() => screen.Dispose();

    [Fact]
    public void WonCoinsFlyToTheirCounterOneRewardAfterTheOther()
    {
        var counted = 0;
        TamberEventManager.EventDelegate<UpdateStatusCount> count = _ => counted++;
        TamberEventManager.AddListener(count);
        UIPopPuzzleReward.PopReward(20);
        UIPopPuzzleReward.PopReward(5);
        foreach (var won in (string[])["+20", "+5"])
        {
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopPuzzleReward>() is not null);
            screen.Run(0.6f);
            screen.Save("jigsaw_reward");
            Assert.Equal(won, Assert.Single(Scenes.FindAll<UIPopPuzzleReward>()).Object.FindDeep("Count")!.Get<Label>()!.Text);
            screen.Tap<UIPopPuzzleReward>("Collect");
            screen.Run(0.3f);
        }
        screen.Run(1);
        TamberEventManager.RemoveListener(count);
        Assert.Equal(2, counted);
        Assert.Null(Scenes.FindFirst<UIPopPuzzleReward>());
    }

    [Fact]
    public void TheRulesMakeRoomForWhatAGiftHolds()
    {
        WindowManager.Instance!.OpenPanel(nameof(UIPopPuzzleMain));
        screen.Run(0.7f);
        var rules = Scenes.FindFirst<UIWarningPlane>()!.Object.Get<Animator>()!;
        screen.Tap<UIPopPuzzleMain>("Help");
        screen.Run(0.3f);
        Assert.Equal("open", rules.GetState(0));
        screen.Tap<UIPuzzleProgressPointCell>("Pack");
        screen.Run(0.3f);
        Assert.Equal("closed", rules.GetState(0));
    }

    [Theory]
    [InlineData(40, 4)]
    [InlineData(50, 3)]
    [InlineData(65, 2)]
    public void CoinsThatAreLeftBecomeDiamondsAtTheFirstRoundsRate(int rate, int diamonds)
    {
        DataEntityManager.Instance.ActivityPuzzle.Insert(0, new EntityActivityPuzzle.Data { ActivityID = "another", ToDiamondRate = rate });
        Player.TryClosePuzzleActivity();
        Assert.Equal((diamonds, 0), (Assert.Single(Player.JigsawPuzzleFakeMail!).Diamond, Player.PuzzleCoin));
    }

    /// <summary>The clock was wrong, and the round wasn't over. Whoever has asked for the diamonds may have them, though no answer came.</summary>
    [Theory]
    [InlineData(false, 130, 0)]
    [InlineData(true, 0, 1)]
    public void CoinsComeBackUnlessTheyAreDiamondsByNow(bool isAskedFor, int coins, int mails)
    {
        Player.TryClosePuzzleActivity();
        var isLost = !isAskedFor;
        using (TestServer.LoseReplies())
        {
            if (isAskedFor)
                Player.CollectJigsawPuzzleFakeMail([Player.JigsawPuzzleFakeMail![0].MailId!], null, () => isLost = true);
            screen.World.WaitUntil(() => isLost);
        }
        ActivitiesManager.Instance.CheckPuzzleEventState();
        Assert.Equal((coins, mails), (Player.PuzzleCoin, Player.JigsawPuzzleFakeMail!.Count));
    }

    /// <summary>New players read before they see the lobby, which begins what runs.</summary>
    [Fact]
    public void CoinsOfTheFirstStoryAreKept()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 115 });
        ActivitiesManager.Instance.TriggeActivityTask(ActivityTaskTriggerType.FinishChapter, null);
        var coins = Player.PuzzleCoin;
        Assert.True(coins > 0);
        ActivitiesManager.Instance.CheckPuzzleEventState();
        Assert.Equal(coins, Player.PuzzleCoin);
    }

    [Fact]
    public void APictureComesTogetherPieceByPiece()
    {
        Open();
        screen.Save("jigsaw_board");
        for (var piece = 1; piece <= 9; piece++)
        {
            Unlock();
            if (piece == 5)
                screen.Save("jigsaw_half");
            Drag(Place(piece));
            screen.World.WaitUntil(() => Placed.Count == piece);
        }
        screen.Run(0.5f);
        screen.Save("jigsaw_complete");
        Assert.Equal((0, 120, 5, 1), (Player.PuzzleCoin, Player.Coin, Player.Diamond, Player.Ticket));
        // The picture shines, its story appears, and the way to its gift grows.
        screen.Run(6);
        screen.Save("jigsaw_shines");
        screen.Run(3);
        Assert.Equal((true, true), (Scenes.FindFirst<UIPopPuzzleView>() is null, FullScreenLock.IsLocked));
        screen.Save("jigsaw_story");
        screen.Run(1.5f);
        Assert.False(FullScreenLock.IsLocked);
        screen.Save("jigsaw_finished");

        // 10 diamonds and a ticket, once.
        var gift = Scenes.FindFirst<UIPuzzleProgressPointCell>()!.Object.FindDeep("Gift")!;
        screen.Tap(gift);
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        screen.Run(0.5f);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        screen.Tap(gift);
        screen.Run(1);
        Assert.Equal((15, 2), (Player.Diamond, Player.Ticket));

        var pictures = Scenes.FindAll<UIMainPuzzleCell>();
        screen.World.Host.Drag(new Vector2(900, 1300), new Vector2(200, 1300));
        screen.Run(1);
        Assert.False(pictures.Single(static picture => picture.GetPictureName() == "Market").IsLocked);
        screen.Save("jigsaw_second");
        screen.Tap<UIPopPuzzleMain>("Play");
        screen.Run(0.5f);
        screen.Save("jigsaw_board_second");
    }

    [Fact]
    public void PuzzleCoinsOfAPieceAreReportedAsAllItsGifts()
    {
        new SceneObject("services").Add<SensorsInit>();
        foreach (var piece in DataEntityManager.Instance.GetPuzzlePieces(First))
            (piece.RewardID, piece.RewardCount) = ([(int)Item.Diamond, (int)Item.JigsawCoin], [1, 5]);
        Open();
        Unlock();
        Drag(Place(1));
        screen.World.WaitUntil(static () => Placed.Count == 1);
        var gifts = AnalyticsTests.Journal().Where(static line => (string?)line["name"] == "RewardGet").Select(static line => line["values"]!).Where(static gift => (string?)gift["str1"] == "res_jigsaw_piece");
        Assert.Equal([(2, 1), (6, 5)], gifts.Select(static gift => ((int)gift["int0"]!, (int)gift["int1"]!)));
    }

    [Fact]
    public void APieceStaysWhereItIsDroppedAndGoesBackFromOutside()
    {
        Open();
        Unlock();
        var cell = Scenes.FindFirst<UIPuzzleCell>()!;
        var piece = cell.Object.FindDeep("Piece")!;
        Drag(Place(9));
        Assert.False(cell.Object.ActiveSelf);
        screen.Save("jigsaw_loose");
        screen.World.Host.Drag(Middle(piece), new Vector2(540, 100));
        Assert.True(cell.Object.ActiveSelf);
        Assert.Equal(cell.Object, piece.Parent);
        Drag(Place(1) + new Vector2(80, 0));
        screen.World.WaitUntil(static () => Placed.Count == 1);
    }

    /// <param name="isLost">The server has given, but nobody hears of it.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APieceWhoseGiftCannotComeWaitsForTheNextTry(bool isLost)
    {
        Open();
        Unlock();
        Player.AddItemCount(Item.Coin, 1, true, null, null, ItemSource.res_purchase);
        screen.World.WaitUntil(static () => Player.Coin == 1);
        var server = GameServerAddress.Current;
        using (isLost ? TestServer.LoseReplies() : null)
        {
            GameServerAddress.Current = isLost ? server : "http://127.0.0.1:9";
            Drag(Place(1));
            screen.World.WaitUntil(static () => Scenes.FindAll<UIPuzzleCell>().Count() == 9);
        }
        Assert.Empty(Placed);
        GameServerAddress.Current = server;
        screen.Run(0.5f);
        screen.Save("jigsaw_offline");
        Scenes.FindFirst<UIPopCommonWarningMin>()?.Close();
        screen.Run(0.5f);
        Drag(Place(1));
        screen.World.WaitUntil(static () => Placed.Count == 1);
        Assert.Equal(21, Player.Coin);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NothingIsLeftOfAPieceInTheHandWhenTheBoardCloses(bool isOver)
    {
        Open();
        Unlock();
        var host = screen.World.Host;
        Input.Add(new InputEvent(InputKind.PointerDown, Middle(Scenes.FindFirst<PuzzleDrag>()!.Object)));
        host.Step();
        var middle = Place(5);
        Input.Add(new InputEvent(InputKind.PointerMove, middle));
        host.Step();
        if (isOver)
        {
            screen.World.Device.Elapsed += 14 * 86_400_000L;
            ActivitiesManager.Instance.CheckPuzzleEventState();
        }
        else
            Board.Close();
        screen.Run(1.5f);
        Input.Add(new InputEvent(InputKind.PointerUp, middle));
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopPuzzleView>());
        Assert.Equal(isOver, Scenes.FindFirst<UIPopPuzzleMain>() is null);
    }

    [Fact]
    public void ThePacksOfTheShopAreLimited()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        Open();
        screen.Tap<UIPopPuzzleView>("Shop");
        screen.Run(0.5f);
        screen.Save("jigsaw_shop");
        var offer = Scenes.FindFirst<UIPopPuzzleShop>()!.Object.FindDeep("Offer4")!;
        screen.Tap(offer.FindDeep("Buy")!);
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        screen.Run(0.5f);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        screen.Save("jigsaw_sold_out");
        Assert.Equal((130 + 420, 900), (Player.PuzzleCoin, Player.Diamond));
        screen.Tap(offer.FindDeep("Buy")!);
        screen.Run(0.5f);
        Assert.Null(Scenes.FindFirst<UIPopDeviceStore>());
        DeviceStore.Sign = null;
    }

    private static Vector2 Middle(SceneObject target) => target.Box.ToScreen(target.Box.Area.Center);

    /// <summary>In the first picture's three rows.</summary>
    private static Vector2 Place(int position) =>
        Board.Object.FindDeep("Picture")!.Box.ToScreen(new Vector2((position - 1) % 3 - 1, 1 - (position - 1) / 3) * 312);

    private void Open()
    {
        WindowManager.Instance!.OpenPanel(nameof(UIPopPuzzleMain));
        screen.Run(1);
        screen.Save("jigsaw");
        screen.Tap<UIPopPuzzleMain>("Play");
        screen.Run(0.5f);
    }

    /// <summary>The first piece that waits.</summary>
    private void Unlock()
    {
        screen.Tap(Scenes.FindFirst<UIPuzzleCell>()!.Object.FindDeep("Locked")!);
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarningMin>("DoubleOk");
        screen.Run(0.5f);
    }

    private void Drag(Vector2 to)
    {
        screen.World.Host.Drag(Middle(Scenes.FindFirst<PuzzleDrag>()!.Object), to);
        screen.Run(0.1f);
    }
}
