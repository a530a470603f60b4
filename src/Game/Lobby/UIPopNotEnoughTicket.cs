using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Offers tickets to a reader who has none for the next chapter.</summary>
public sealed class UIPopNotEnoughTicket : UIOrvaneAnimView
{
    [Field] private SceneObject? WatchAdItem;
    [Field] private Button? WatchAdButton;

    private TopBarState TempState = TopBarState.Top;

    public string StoryCode { get; set; } = "";

    public bool IsShowTicket { get; private set; }

    public bool IsHideTopBarWhenClose { get; private set; } = true;

    public void Init(string code) => StoryCode = code;

    public void HideTopBarWhenClose(bool re) => IsHideTopBarWhenClose = re;

    /// <summary>The player's tickets show above it.</summary>
    public void ShowTicket()
    {
        (IsShowTicket, TempState) = (true, _topBarState);
        _topBarState = TopBarState.Top;
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true, pauses: false);

    public override void Show()
    {
        base.Show();
        Refresh();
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
        base.PostClose();
        TamberEventManager.Raise(new ChangeTopBarStateEvent(TempState));
        foreach (var item in (Item[])[Item.Ticket, Item.Diamond, Item.Coin])
            TamberEventManager.Raise(new ActiveStateTypeEvent(item));
        TamberEventManager.Raise(new ActiveLogoEvent());
        if (IsHideTopBarWhenClose)
            TamberEventManager.Raise(new HideStatusEvent());
        TamberEventManager.Raise(new ShowLauncherTopRightBarEvent());
        TamberEventManager.Raise(new ShowCountDownEvent(Item.Ticket));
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
        advert.OnVideoSuccessEvent += (_, _) => Grant();
        advert.OnVideoClosedEvent += static () => Release("User Close FreeTicketVideo");
        advert.OnVideoFailedEvent += static () => Release("User Fail to Watch FreeTicketVideo");
        advert.ClickAd();
    }

    protected override void OnEnable()
    {
        WatchAdItem?.SetActive(MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.GetKeys));
        WatchAdButton?.Clicked.AddListener(OnWatchAdButtonClick);
    }

    protected override void OnDisable() => WatchAdButton?.Clicked.RemoveAllListeners();

    private static void Release(string warning)
    {
        LogUtil.Warning(warning);
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
    }

    /// <summary>The advert was watched: what was promised is asked for until it is there or the player gives up.</summary>
    private void Grant() => PlayerDataManager.Instance.AddTicket(1, 0, true, _ =>
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
        if (this.Alive())
            Close();
    }, () =>
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        if (UIPopCommonWarningMin.CreateView("TIPS_NETWORK_ERROR_DESC", "TIPS_NETWORK_ERROR_TITLE", "BTN_RETRY", "", bSingleButton: true) is not { } question)
            return;
        question.RegisterButton(Grant, null);
        question.Open();
    });

    private void Refresh()
    {
        if (!IsShowTicket)
            return;
        TamberEventManager.Raise(new HideLauncherTopRightBarEvent());
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Diamond));
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Coin));
        TamberEventManager.Raise(new ShowStatusEvent());
        TamberEventManager.Raise(new HideCountDownEvent(Item.Ticket));
    }
}
