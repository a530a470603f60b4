using Fablet.Engine;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class AdvertTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public void Dispose() => screen.Dispose();

    [Fact]
    public void TheLobbysRowGoesWithItsAdvert()
    {
        using var lobby = new LobbyRun();
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        TamberEventManager.Raise(new RefreshDiscoverPageViewEvent());
        Scenes.FindFirst<UIWatchAD>()!.OnWatchADButton();
        lobby.Run(0.7f);
        lobby.Tap<UIPopWatchADReward>("Claim");
        Assert.Null(Scenes.FindFirst<UIWatchAD>());
    }

    [Fact]
    public void AnAdvertThatWasSeenIsPaidAlsoAtTheSecondTry()
    {
        using var lobby = new LobbyRun();
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        lobby.Run(0.1f);
        var before = PlayerDataManager.Instance.Diamond;
        using (TestServer.LoseReplies(lobby.Game.Server))
        {
            lobby.Tap<OfferColumn>("More", 0.5f);
            lobby.Tap<UILobbyRightBar>("Advert", 0.1f);
            lobby.Game.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarning>() is not null);
            lobby.Run(0.7f);
        }
        lobby.Tap<UIPopCommonWarning>("DoubleOk");
        Assert.Equal(before + AdvertisementManager.GetLobbyAdReward(), PlayerDataManager.Instance.Diamond);
        Assert.Null(Scenes.FindFirst<UIWatchAdBtn>());
        Assert.Null(Scenes.FindFirst<UIWatchAD>());
    }

    /// <summary>The player didn't ask again, though the diamonds had come: they are not those of the next advert.</summary>
    [Fact]
    public void EachAdvertIsPaidAlsoAfterALostAnswer()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 114 });
        using (TestServer.LoseReplies())
        {
            AdvertReward.Grant(2, ERewardedAdPosition.Lobby, static () => { });
            screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonWarning>() is not null);
        }
        var isOver = false;
        AdvertReward.Grant(2, ERewardedAdPosition.Lobby, () => isOver = true);
        screen.World.WaitUntil(() => isOver);
        Assert.Equal(4, PlayerDataManager.Instance.Diamond);
    }

    [Fact]
    public void TheButtonComesBackWhenTheNextAdvertIsDue()
    {
        using var lobby = new LobbyRun();
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        lobby.Run(0.1f);
        lobby.Tap<OfferColumn>("More", 0.5f);
        lobby.Tap<UILobbyRightBar>("Advert", 0.1f);
        lobby.Game.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        lobby.Run(1);
        lobby.Tap<UIPopCommonReward>("Collect");
        Assert.Null(Scenes.FindFirst<UIWatchAdBtn>());
        lobby.Run(1);
        Assert.Null(Scenes.FindFirst<UIWatchAdBtn>());
        AdvertisementManager.VIPDoubleLobbyAdvertisement!.CD = 0;
        lobby.Run(1);
        Assert.NotNull(Scenes.FindFirst<UIWatchAdBtn>());
    }

    /// <summary>The answer to an earlier exchange was lost, and comes while the advert plays.</summary>
    [Fact]
    public void AnAdvertForCoinsThatAreGoneFreesTheScreen()
    {
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 115, AssetModule = new AssetModule { Coin = 250 } });
        WindowManager.Instance!.LoadPanel<UIPopCoinExchange>(nameof(UIPopCoinExchange))!.Open();
        screen.Run(0.5f);
        PlayerDataManager.Instance.SetItemCount(Item.Coin, 0, isChangeImmediately: true);
        screen.Tap<UIPopCoinExchange>("Advert");
        screen.Run(1);
        Assert.False(FullScreenLock.IsLocked);
    }

    [Theory]
    [InlineData(ESceneType.Lobby)]
    [InlineData(ESceneType.Story)]
    public void TheOfferOfTicketsGoesWithTheOneForAnAdvert(ESceneType scene)
    {
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        screen.Enter(scene);
        GameWorld.LogIn(new SimplePlayerModel { UserId = 116 });
        WindowManager.Instance!.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket))!.Open();
        screen.Run(0.5f);
        screen.Tap<UIPopNotEnoughTicket>("Watch");
        screen.World.WaitUntil(static () => Scenes.FindFirst<UIPopCommonReward>() is not null);
        screen.Run(1);
        screen.Tap<UIPopCommonReward>("Collect");
        screen.Run(2);
        Assert.Null(Scenes.FindFirst<UIPopNotEnoughTicket>());
    }

    /// <summary>Also after a clock that ran ahead.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(2)]
    public void AnAdvertOfAnotherDayHoldsUpNone(int day)
    {
        UserDataManager.Instance.RecordLobbyAdvertisement();
        UserDataManager.Instance.Advertisement.LastLobbyWatchTime += day * 86_400;
        PlayerDataManager.Instance.AddWatchAdCount();
        Assert.Equal((true, 0), (AdvertisementManager.IsShowVIPDoubleLobbyAd(), AdvertisementManager.GetVIPDoubleLobbyADLeftTime()));
        Assert.Equal(0, PlayerDataManager.Instance.DailyWatchAdCount);
    }

    [Fact]
    public void TheWaitForAnAdvertEndsWithTheDay()
    {
        screen.World.Device.Elapsed += (long)(TimeSpan.FromDays(1) - TimeUtil.UtcNow.TimeOfDay).TotalMilliseconds - 60_000;
        UserDataManager.Instance.RecordLobbyAdvertisement();
        Assert.Equal(60, AdvertisementManager.GetVIPDoubleLobbyADLeftTime());
        screen.World.Device.Elapsed += 60_000;
        Assert.Equal((true, 0), (AdvertisementManager.IsShowVIPDoubleLobbyAd(), AdvertisementManager.GetVIPDoubleLobbyADLeftTime()));
    }

    /// <summary>Whatever the network does, whoever waits for the advert hears one outcome, and a player who gets none is told.</summary>
    [Theory]
    [InlineData(AdvertSupply.None, 0, "failed")]
    [InlineData(AdvertSupply.Empty, 0, "failed")]
    [InlineData(AdvertSupply.Broken, 0, "failed")]
    [InlineData(AdvertSupply.Silent, 0, "failed")]
    [InlineData(AdvertSupply.House, 1, "closed")]
    [InlineData(AdvertSupply.House, 6, "seen")]
    public void EachAdvertEndsOnce(AdvertSupply supply, float secondsUntilClosed, string outcome)
    {
        Begin(supply);
        var outcomes = new List<string>();
        var advert = MonetizationRewarded.Create(EPlacement.GetKeys);
        advert.OnVideoSuccessEvent += (_, _) => outcomes.Add("seen");
        advert.OnVideoClosedEvent += () => outcomes.Add("closed");
        advert.OnVideoFailedEvent += () => outcomes.Add("failed");
        advert.ClickAd();
        if (supply == AdvertSupply.House)
        {
            screen.Run(secondsUntilClosed);
            screen.Save("house_advert_" + outcome);
            // Enter goes on, and gives nothing up.
            screen.World.Host.Press(Key.Enter);
            if (outcome == "closed")
                screen.Tap<UIPopHouseAdvert>("Close");
        }
        screen.Run(12);
        Assert.Equal([outcome], outcomes);
        Assert.Equal(outcome == "failed", Scenes.FindFirst<UIPopCommonWarning>() is not null);
        Assert.Equal(supply is not (AdvertSupply.None or AdvertSupply.Empty), MonetizationUtility.IsRewardedVideoReady());
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void WhoSwitchesAdvertsOffReadsOnAtOnce(bool isOn, bool goesOn)
    {
        MonetizationUtility.MSystem = new TestAdverts(isSeen: true);
        PlacementConfig.Current!.GetPlacementById(EPlacement.FinishChapter, out _)!.Enabled = true;
        if (!isOn)
            UserDataManager.Instance.SwitchAd();
        var hasGoneOn = false;
        var advert = MonetizationInterstitial.Create(EPlacement.FinishChapter);
        advert.OnVideoFailedEvent += () => hasGoneOn = true;
        advert.ClickAd();
        Assert.Equal(goesOn, hasGoneOn);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WithoutAnAnswerNoAdvertIsLoaded(bool agrees)
    {
        DeviceAdverts.ConsentApplies = true;
        Begin(AdvertSupply.House);
        Assert.Null(Scenes.FindFirst<MonetizationPolicyControl>());
        MonetizationPolicyControl.TryShowGDPRDialog();
        screen.Run(0.5f);
        screen.Save("consent");
        Assert.False(MonetizationUtility.IsRewardedVideoReady());
        screen.Tap<MonetizationPolicyControl>(agrees ? "Agree" : "Choice");
        screen.Run(0.5f);
        Assert.Equal((agrees, $"{agrees}"), (DeviceAdverts.HasUserConsent, Preferences.GetText(MonetizationPolicyControl.GDPR_Consent_Key)));
        Assert.True(MonetizationUtility.IsRewardedVideoReady());
    }

    [Theory]
    [InlineData(null, EAdsLevels.All, true)]
    [InlineData(null, EAdsLevels.Lv2, false)]
    [InlineData(EAdsLevels.Lv2, EAdsLevels.Lv2 | EAdsLevels.Lv4, true)]
    [InlineData(EAdsLevels.Lv1, EAdsLevels.Lv2, false)]
    public void APlaceIsForCertainPlayers(EAdsLevels? player, EAdsLevels place, bool isOffered)
    {
        PlacementConfig.Current!.GetPlacementById(EPlacement.GetKeys, out _)!.AdsLevel = place;
        if (player is { } tier)
            PlayerDataManager.Instance.SetUserTier((int)tier);
        Assert.Equal(isOffered, MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.GetKeys));
    }

    private void Begin(AdvertSupply supply)
    {
        DeviceAdverts.Supply = supply;
        ResourcesAssetHelper.LoadGameObject("SDK/SDKInitialization");
        MaxSDKInit.Instance!.InitSDK();
        screen.Run(0.5f);
    }
}
