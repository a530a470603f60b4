using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.RedpointSystem;
using Quorvel.TaskSystem;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class SubscriptionTests : IDisposable
{
    private const int Gift = 300;

    private readonly LobbyScreen screen = new();

    public SubscriptionTests()
    {
        DeviceStore.Sign = TestServer.SignPurchase;
        DeviceStore.SubscriptionPeriod = TimeSpan.FromHours(1);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 104, AssetModule = new AssetModule { Diamond = 5 } });
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ItRunsAsLongAsItIsPaidFor(bool isRenewed)
    {
        DeviceStore.RenewsSubscriptions = isRenewed;
        // Coming in is the first of the subscribers' tasks.
        TaskManager.Instance.RefreshTask();
        var badge = new SceneObject("badge");
        RedpointManager.Instance.RegisterRedpoint(RedpointType.Task_RedPoint, new RedpointCell(badge, null));
        Assert.False(badge.ActiveSelf);
        Subscribe();
        Assert.True(badge.ActiveSelf);
        Assert.Equal((5 + Gift, 999L, 1), (Player.Diamond, Player.TotalPayAmount, Player.TotalPayTimes));

        screen.World.Device.Elapsed += 3_620_000;
        screen.Run(2);
        screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        screen.Run(1);
        Assert.Equal((isRenewed, isRenewed), (Player.HasSubscriptionRights, badge.ActiveSelf));
        Assert.Equal((5 + Gift, isRenewed ? 2 : 1), (Player.Diamond, Player.TotalPayTimes));
        // That gift comes once: who may buy another card isn't promised it again.
        Assert.DoesNotContain($"{Gift}", Scenes.FindFirst<UISubviewVIPIntroduction>()!.Object.FindDeep("Words")!.FindDeep("Line")!.Get<Label>()!.Text);
    }

    /// <summary>The check runs by itself: only the player's answer has locked the screen.</summary>
    [Fact]
    public void AnotherTryAtACheckLeavesTheScreenFree()
    {
        Subscribe();
        using (TestServer.LoseReplies())
        {
            OrvaneIAPUtility.Instance.CheckVIPProducts();
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarningMin>() is not null);
        }
        screen.Run(0.5f);
        screen.Tap<UIPopCommonWarningMin>("SingleOk");
        screen.World.WaitUntil(static () => Player.IsSubscriptionVerified);
        Assert.False(FullScreenLock.IsLocked);
    }

    /// <summary>While nobody can say whether it was renewed, the frame is only hidden.</summary>
    [Fact]
    public void AMembersFrameOutlastsTheRenewal()
    {
        DeviceStore.RenewsSubscriptions = true;
        Subscribe();
        Player.AvatarFrame = "1";
        TestServer.IsStoreAway = true;
        screen.World.Device.Elapsed += 3_620_000;
        screen.Run(2);
        Assert.False(Player.HasSubscriptionRights);
        ResourcesAsset.Load<SceneObject>("UI/Pieces/OwnAvatar")!.Instantiate(WindowManager.Instance!.GetParent()).Get<UIUserAvatar>()!.InitAvatar();
        Assert.Equal("1", Player.AvatarFrame);
        TestServer.IsStoreAway = false;
        OrvaneIAPUtility.Instance.CheckVIPProducts();
        screen.World.WaitUntil(static () => Player.HasSubscriptionRights);
    }

    [Fact]
    public void ItEndsBehindAMinimisedWindowToo()
    {
        Subscribe();
        GameLoop.SetPaused(true);
        screen.World.Device.Elapsed += 3_620_000;
        screen.Run(1);
        GameLoop.SetPaused(false);
        screen.Run(1.5f);
        screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        Assert.False(Player.HasSubscriptionRights);
    }

    [Fact]
    public void AfterARestartItGoesOnWithoutAnotherGift()
    {
        Subscribe();
        // The disk never heard that the gift had come.
        Player.FirstSubscriptionTime = DateTime.UnixEpoch;
        Player.SaveLocal();
        LocalStorage.Flush();
        screen.StartAgain();
        screen.World.Device.Elapsed += 60_000;
        Assert.True(Player.HasSubscriptionRights);
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => Player.IsSubscriptionVerified && Player.FirstSubscriptionTime > DateTime.UnixEpoch);
        Assert.True(Player.HasSubscriptionRights);
        Assert.Equal((5 + Gift, 1), (Player.Diamond, Player.TotalPayTimes));
    }

    /// <param name="isBoughtByIt">Else the subscription was there before.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AClockThatWasAheadEndsNothing(bool isBoughtByIt)
    {
        if (!isBoughtByIt)
            Subscribe();
        screen.World.Device.Elapsed += 40 * 86_400_000L;
        screen.Run(2);
        screen.World.WaitUntil(static () => !Player.HasSubscriptionRights && RequestManager.Instance.PendingCount == 0);
        if (isBoughtByIt)
            Subscribe();
        Player.SaveLocal();
        LocalStorage.Flush();
        // The clock of the test begins anew.
        screen.StartAgain();
        screen.World.Device.Elapsed += 60_000;
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => Player.IsSubscriptionVerified);
        Assert.True(Player.HasSubscriptionRights);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatTheStoreStillKnowsCanBeRestored(bool isSubscriber)
    {
        if (isSubscriber)
        {
            Subscribe();
            Scenes.FindFirst<UISubviewVIPIntroduction>()!.Close();
            (Player.LastSubscriptionTime, Player.ExpireSubscriptionTime, Player.SubscriptionCardState) = (0, 0, false);
            Assert.False(Player.HasSubscriptionRights);
        }
        UISubviewVIPIntroduction.OpenAsPopup();
        screen.Run(0.5f);
        screen.Tap<UISubviewVIPIntroduction>("Restore");
        screen.Run(0.5f);
        screen.Save($"vip_restored_{isSubscriber}");
        Assert.Equal((isSubscriber, !isSubscriber, false), (Player.HasSubscriptionRights, Scenes.FindFirst<UIPopCommonTip>() is not null, FullScreenLock.IsLocked));
        Assert.Equal(isSubscriber ? 5 + Gift : 5, Player.Diamond);
    }

    [Fact]
    public void SubscribersTakeTheirOwnGiftsForTimeAndTasks()
    {
        Subscribe();
        WindowManager.Instance!.DestroyAllWindow();
        Player.UpdateCurrentDay();
        var (coins, diamonds) = (Player.GetItemCount(Item.Coin), Player.Diamond);
        WindowManager.Instance.LoadPanel<UIPopOnlineTimeReward>(nameof(UIPopOnlineTimeReward))!.Open();
        screen.Run(0.5f);
        screen.Save("online_time_vip");
        screen.Tap<UIPopOnlineTimeReward>("Vip1");
        screen.Run(1.2f);
        Assert.Equal(coins + 40, Player.GetItemCount(Item.Coin));
        WindowManager.Instance.DestroyAllWindow();

        // Coming in is the first of their tasks.
        TaskManager.Instance.RefreshTask();
        var page = ResourcesAssetHelper.LoadGameObject("UI/Basic/Views/UIPageEventView", UIChiefDirector.Instance!.bottomCanvas.SafeRoot)!;
        page.Get<UIPageEventsView>()!.InitView();
        screen.Run(1);
        var task = page.GetAllInChildren<UITaskListCell>().First(static cell => cell.VipClaimBtn?.ActiveSelf == true);
        task.OnVipClaimButtonClick();
        task.OnVipClaimButtonClick();
        screen.Run(1);
        Assert.Equal(diamonds + DataEntityManager.Instance.GetVipTaskInfoData(1)!.ItemCount[0], Player.Diamond);
        Assert.False(task.VipClaimBtn!.ActiveSelf);
        Assert.False(FullScreenLock.IsLocked);
    }

    [Fact]
    public void NeitherAnotherCardsEndNorALostGiftTakesAnythingAway()
    {
        Subscribe();
        Deal("YearVIPCard", TimeSpan.FromMinutes(-1));
        Assert.True(Player.HasSubscriptionRights);

        Player.FirstSubscriptionTime = DateTime.UnixEpoch;
        GameServerAddress.Current = "http://127.0.0.1:1";
        Deal("VIPCard", TimeSpan.FromHours(1));
        screen.World.WaitUntil(static () => RequestManager.Instance.PendingCount == 0);
        GameServerAddress.Current = null;
        Deal("VIPCard", TimeSpan.FromHours(1));
        screen.World.WaitUntil(static () => Player.FirstSubscriptionTime > DateTime.UnixEpoch);

        static void Deal(string card, TimeSpan left) => OrvaneIAPSubscription.Instance.DealSubscription(new("", DataEntityManager.Instance.GetStoreInfoData(card)!.ProductIdChannel, card, card,
            _isSubscribed: left > TimeSpan.Zero, _isCancelled: true, TimeUtil.UtcNow.AddHours(-1), TimeUtil.UtcNow + left, "", "", left, null!));
    }

    /// <summary>The program ends so many frames after the player has paid.</summary>
    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(6), InlineData(10)]
    public void AfterACrashItIsThereOnce(int frames)
    {
        Player.SaveLocal();
        LocalStorage.Flush();
        Pay();
        for (var i = 0; i < frames; i++)
            screen.World.Host.Step();
        var left = Path.Combine(screen.World.Folder, "left");
        screen.Leave(left);
        screen.StartAgain(left);
        // The clock of the test begins anew.
        screen.World.Device.Elapsed += 60_000;
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => Player.IsSubscriptionVerified && Player.FirstSubscriptionTime > DateTime.UnixEpoch);
        Assert.True(Player.HasSubscriptionRights);
        // What the server says, which costs it a diamond.
        int? balance = null;
        Player.AddItemCount(Item.Diamond, 1, true, count => balance = count, null, ItemSource.res_purchase);
        screen.World.WaitUntil(() => balance is not null);
        Assert.Equal((5 + Gift + 1, 1), (balance!.Value, Player.TotalPayTimes));
    }

    private void Subscribe()
    {
        Pay();
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        Scenes.FindFirst<UIPopCommonReward>()!.Close();
        screen.Run(1);
        screen.Save("vip_member");
        Assert.True(Player.HasSubscriptionRights);
    }

    private void Pay()
    {
        UISubviewVIPIntroduction.OpenAsPopup();
        screen.Run(0.5f);
        screen.Save("vip");
        screen.Tap<UISubviewVIPIntroduction>("Subscribe");
        screen.Run(0.5f);
        screen.Tap<UIPopDeviceStore>("Pay");
    }
}
