using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Turns all of the player's coins into diamonds: at the usual rate, at that of subscribers, or at a better one after an advert.</summary>
public sealed class UIPopCoinExchange : UIOrvaneAnimView
{
    private const float DimmedAlpha = 0.45f;

    /// <summary>Told to whoever has too few coins for a diamond.</summary>
    [Field] private string ExchangeDiamondIsZero = "COIN_EXCHANGE_TOO_FEW";

    [Field] private Label TotalCount = null!;
    [Field] private SceneObject NormalButton = null!, VIPButton = null!;
    [Field] private Label NormalCount = null!, VIPCount = null!;
    [Field] private UITextLocalization NormalRate = null!, VIPRate = null!;

    /// <summary>Has a link to the tasks, which bring coins.</summary>
    [Field] private Label Tips = null!;

    [Field] private SceneObject mainLayout = null!;
    [Field] private Button WatchAdButton = null!;

    /// <summary>After the advert, and what it would be without.</summary>
    [Field] private Label WatchAdCount = null!, WatchAdOriginalCount = null!;

    private int CoinCount, NormalRateCount, VIPRateCount, WatchAdsRateCount;
    private bool hasAdverts;

    /// <summary>The logo shows as long as this is open.</summary>
    public bool NeedReshowLog { get; set; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Show()
    {
        base.Show();
        Refresh();
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowCloseBtnEvent());
        TamberEventManager.Raise(new ChangeCoinExchangeStateEvent(false));
        if (NeedReshowLog)
            TamberEventManager.Raise(new HideLogoEvent());
        NeedReshowLog = false;
    }

    /// <summary>Where the tasks are open already.</summary>
    public void HideTips() => Tips.Object.SetActive(false);

    public void OnNormalButton() => Exchange(NormalRateCount, "Normal");

    public void OnVIPButton()
    {
        if (Diamonds(VIPRateCount) >= 1 && !Player.HasSubscriptionRights)
            OpenVIPIntroductionView();
        else
            Exchange(VIPRateCount, "VIP");
    }

    public void OnWatchAdButtonClick()
    {
        // Nobody watches an advert for nothing.
        if (Diamonds(WatchAdsRateCount) < 1)
        {
            UITipCache.Instance.AddTipsDict(ExchangeDiamondIsZero);
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        var advert = MonetizationRewarded.Create(EPlacement.GetKeys);
        advert.OnVideoSuccessEvent += (revenue, precision) =>
        {
            AnalyticsUtility.AdRevenue("CoinExchange", revenue, precision);
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            Exchange(WatchAdsRateCount, "Advert");
        };
        advert.OnVideoClosedEvent += static () => Release("User Close CoinExchangeVideo");
        advert.OnVideoFailedEvent += static () => Release("User Fail to Watch CoinExchangeVideo");
        advert.ClickAd();
    }

    public void FollowTips()
    {
        OpenTaskView();
        Close();
    }

    public void OpenTaskView() => WindowManager.Instance?.LoadPage<UISubviewTaskView>()?.Open();

    public void OpenVIPIntroductionView() => UISubviewVIPIntroduction.OpenAsPopup();

    protected override void OnStart()
    {
        TamberEventManager.Raise(new ChangeCoinExchangeStateEvent(true));
        hasAdverts = MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.ExchangeCoins);
        ShowWays();
        WatchAdButton.Clicked.AddListener(OnWatchAdButtonClick);
        Layout.RebuildNow(mainLayout);
    }

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    protected override void OnDisable() => Tips.Object.SetActive(true);

    private static void Release(string warning)
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        LogUtil.Warning(warning);
    }

    private int Diamonds(int rate) => rate == 0 ? 0 : CoinCount / rate;

    private void Refresh()
    {
        if (NeedReshowLog)
            TamberEventManager.Raise(new ShowLogoEvent());
        var settings = DataEntityManager.Instance;
        CoinCount = Player.Coin;
        (NormalRateCount, VIPRateCount) = (settings.GetKVInt("NormalCoinConversionRate"), settings.GetKVInt("VIPCoinConversionRate"));
        WatchAdsRateCount = settings.GetKVInt("WatchAdsCoinConversionRate");
        TotalCount.Text = CountText.Of(CoinCount);
        NormalRate.SetParam("RATE", $"{NormalRateCount}", refresh: true);
        VIPRate.SetParam("RATE", $"{VIPRateCount}", refresh: true);
        ShowWays();
        NormalCount.Text = WatchAdOriginalCount.Text = CountText.Of(Diamonds(NormalRateCount));
        VIPCount.Text = CountText.Of(Diamonds(VIPRateCount));
        WatchAdCount.Text = CountText.Of(Diamonds(WatchAdsRateCount));
        WatchAdOriginalCount.Object.SetActive(Diamonds(WatchAdsRateCount) > Diamonds(NormalRateCount));
        Dim(NormalButton, NormalRateCount);
        Dim(VIPButton, VIPRateCount);
        Dim(WatchAdButton.Object, WatchAdsRateCount);
        RecordTween(Tweens.Call(0.01f, () => Layout.RebuildNow(mainLayout)));
    }

    /// <summary>A way that gives nothing yet stands back; a tap on it tells why.</summary>
    private void Dim(SceneObject way, int rate) => way.Get<CanvasGroup>()!.Alpha = Diamonds(rate) < 1 ? DimmedAlpha : 1;

    /// <summary>
    /// An advert takes the place of the subscribers' rate for all who don't have it. Nobody is left with adverts alone, and nobody sees one
    /// for as many diamonds as there are without.
    /// </summary>
    private void ShowWays()
    {
        var own = Diamonds(Player.HasSubscriptionRights ? VIPRateCount : NormalRateCount);
        WatchAdButton.Object.SetActive(hasAdverts && (own == 0 || Diamonds(WatchAdsRateCount) > own));
        NormalButton.SetActive(!Player.HasSubscriptionRights);
        VIPButton.SetActive(!hasAdverts || Player.HasSubscriptionRights);
    }

    private void Exchange(int rate, string kind)
    {
        // After a lost answer the next call of any kind tells whether the coins were exchanged.
        if (CoinCount != Player.Coin)
            Refresh();
        if (Diamonds(rate) < 1)
        {
            UITipCache.Instance.AddTipsDict(ExchangeDiamondIsZero);
            return;
        }
        Player.ExchangeCoin(Diamonds(rate), rate, (_, diamonds) =>
        {
            if (this.Alive())
                Close();
            UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, diamonds)], null, null);
        }, () => LogUtil.Error($"[UIPopCoinExchange] Coin {kind} Exchange Failed!"));
    }

    private void OnSubscription(PurchaseSubscriptionEvent _) => Refresh();
}
