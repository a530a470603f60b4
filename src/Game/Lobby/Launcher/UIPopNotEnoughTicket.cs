using System.Collections;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Offers tickets to a reader who has none for the next chapter.</summary>
public sealed class UIPopNotEnoughTicket : UIOrvaneAnimView
{
    /// <summary>The row of the store that is offered.</summary>
    [Field] private string PurchaseId = "";

    [Field] private UITextLocalization TicketName = null!, TicketDecs = null!, TicketPrice = null!, TicketTagText = null!;
    [Field] private SceneObject TicketTag = null!;

    /// <summary>Says when the next ticket comes by itself.</summary>
    [Field] private UITextLocalization? NextTicket;
    [Field] private UIRect Content = null!;
    [Field] private SceneObject? WatchAdItem;
    [Field] private Button? WatchAdButton;

    private TopBarState TempState = TopBarState.Top;

    /// <summary>What the reader goes on to. Called when the top bar has been given back, since the next view may want the bar itself.</summary>
    private Action? next;

    /// <summary>What the player wants to read.</summary>
    public string StoryCode { get; set; } = "";

    public bool IsShowTicket { get; private set; }

    public bool IsHideTopBarWhenClose { get; private set; } = true;

    public void Init(string code) => StoryCode = code;

    public void HideTopBarWhenClose(bool re) => IsHideTopBarWhenClose = re;

    /// <summary>The player's tickets show above this view.</summary>
    public void ShowTicket()
    {
        (IsShowTicket, TempState) = (true, _topBarState);
        _topBarState = TopBarState.Top;
    }

    public override void Open()
    {
        OpenWith(WindowManager.Instance, overlap: true, pauses: false);
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public override void Show()
    {
        base.Show();
        Refresh();
        StartRoutine(CountDown());
    }

    public override void Resume()
    {
        base.Resume();
        Refresh();
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public override void Close()
    {
        base.Close();
        if (IsShowTicket && IsHideTopBarWhenClose)
            TamberEventManager.Raise(new HideStatusEvent());
        IsShowTicket = false;
        _topBarState = TempState;
    }

    public override void PostClose()
    {
        if (!me.Alive())
            return;
        base.PostClose();
        TamberEventManager.Raise(new ChangeTopBarStateEvent(TempState));
        foreach (var item in (Item[])[Item.Ticket, Item.Diamond, Item.Coin])
            TamberEventManager.Raise(new ActiveStateTypeEvent(item));
        TamberEventManager.Raise(new ActiveLogoEvent());
        if (IsHideTopBarWhenClose)
            TamberEventManager.Raise(new HideStatusEvent());
        TamberEventManager.Raise(new ShowLauncherTopRightBarEvent());
        TamberEventManager.Raise(new ShowCountDownEvent(Item.Ticket));
        next?.Invoke();
    }

    /// <summary>Buys what is offered.</summary>
    public void OnTicket()
    {
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        var origin = BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby ? PayOrigin.Lobby_Store : PayOrigin.Story_Payment;
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(DataEntityManager.Instance.GetStoreInfoData(PurchaseId), origin);
        // Without a store the reader still has the other ways to a ticket.
        if (OrvaneIAPUtility.Instance.isSuccessInited)
            Close();
    }

    public void OpenStoreView()
    {
        next = static () =>
        {
            WindowManager.Instance?.OpenPanel("UIPopStore");
            TamberEventManager.Raise(new UpdateStoreViewEvent(Item.Ticket));
        };
        Close();
    }

    public void OnDayPassBtn()
    {
        if (StoryCode.Length > 0)
            next = () => UIPopDayPassCard.OpenFor(StoryCode);
        Close();
    }

    public void OpenVIPIntroductionView()
    {
        next = static () => UISubviewVIPIntroduction.OpenAsPopup(isOverPage: true);
        Close();
    }

    public void OnWatchAdButtonClick()
    {
        if (!MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.GetKeys))
        {
            LogUtil.Warning("Free ticket ads not available for current user tier");
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        var advert = MonetizationRewarded.Create(EPlacement.GetKeys);
        advert.OnVideoSuccessEvent += (revenue, precision) =>
        {
            AnalyticsUtility.AdRevenue("NotEnoughKey", revenue, precision);
            Grant();
        };
        advert.OnVideoClosedEvent += static () => Release("User Close FreeTicketVideo");
        advert.OnVideoFailedEvent += static () => Release("User Fail to Watch FreeTicketVideo");
        advert.ClickAd();
    }

    /// <summary>The same without a lock of the screen, for templates that offer it to everybody. The view stays open.</summary>
    public void OnClickAdsTicket()
    {
        var advert = MonetizationRewarded.Create(EPlacement.GetKeys);
        advert.OnVideoSuccessEvent += (revenue, precision) =>
        {
            AnalyticsUtility.AdRevenue("FreeTicket", revenue, precision);
            AskForTicket(null, AdvertReward.NewOccasion());
        };
        advert.OnVideoClosedEvent += static () => LogUtil.Warning("User Close FreeTicketAds");
        advert.OnVideoFailedEvent += static () => LogUtil.Warning("User Close FreeTicketAds");
        advert.ClickAd();
    }

    protected override void OnEnable()
    {
        WatchAdItem?.SetActive(MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.GetKeys));
        WatchAdButton?.Clicked.AddListener(OnWatchAdButtonClick);
        this.Listen<InitializeSuccessEvent>(OnPrices);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
    }

    protected override void OnDisable() => WatchAdButton?.Clicked.RemoveAllListeners();

    private static void Release(string warning)
    {
        LogUtil.Warning(warning);
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
    }

    private void Grant() => AskForTicket(() =>
    {
        if (this.Alive())
            Close();
    }, AdvertReward.NewOccasion());

    /// <summary>The advert was watched: what was promised is asked for until it is there or the player gives up.</summary>
    private static void AskForTicket(Action? onShown, string advert) => PlayerDataManager.Instance.AddTicket(1, 0, true, _ =>
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        AnalyticsUtility.RewardGet("", nameof(ItemSource.res_watch_ads_ticket), (int)Item.Ticket, 1);
        UIPopCommonReward.PopReward([new ItemGroup(Item.Ticket, 1)], null, () =>
        {
            TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
            onShown?.Invoke();
        },
        // In a story no ticket flies, so none would land.
        closeAction: OrvaneSceneDirector.Instance.CurSceneType == ESceneType.Story ? onShown : null);
    }, () =>
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        if (UIPopCommonWarningMin.AboutNetwork("BTN_RETRY") is not { } question)
            return;
        question.RegisterButton(() => AskForTicket(onShown, advert), null);
        question.Open();
    }, occasion: advert);

    /// <summary>When the ticket has come that was waited for, nothing is left to offer.</summary>
    private IEnumerator CountDown()
    {
        var last = PlayerDataManager.Instance._latestTicketRecoveryTime;
        while (PlayerDataManager.Instance._latestTicketRecoveryTime == last)
        {
            NextTicket?.SetParam("TIME", ActivitiesManager.Clock(Math.Max(0, PlayerDataManager.Instance.GetNextRecoveryLeftTime())), refresh: true);
            yield return Wait.Seconds(1);
        }
        Close();
    }

    private void Refresh()
    {
        if (IsShowTicket)
        {
            TamberEventManager.Raise(new HideLauncherTopRightBarEvent());
            TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Diamond));
            TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Coin));
            TamberEventManager.Raise(new ShowStatusEvent());
            TamberEventManager.Raise(new HideCountDownEvent(Item.Ticket));
        }
        if (DataEntityManager.Instance.GetStoreInfoData(PurchaseId) is { } row)
        {
            var isFirst = row.FirstSwitch && PlayerDataManager.Instance.IsFirstStorePay(row.ProductId);
            var tag = isFirst ? row.FirstTag : row.Tag;
            TicketTag.SetActive(tag.Length > 0);
            TicketTagText.text = tag;
            TicketName.text = row.Name;
            TicketDecs.SetParam("COUNT", (isFirst ? row.FirstItemCountList : row.ItemCountList).FirstOrDefault().ToString());
            TicketDecs.text = row.Desc;
            StorePrice.Show(TicketPrice, row.ProductIdChannel);
        }
        Layout.RebuildNow(Content);
    }

    private void OnPrices(InitializeSuccessEvent _) => Refresh();

    private void OnSubscription(PurchaseSubscriptionEvent _) => Refresh();
}
