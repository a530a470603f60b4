namespace Quorvel.UI;

/// <summary>An advert with a reward at a single tap, beside the lobby's pages. There only while one can be watched.</summary>
public sealed class UIWatchAdBtn : LobbyRightBarBtn
{
    [Field] private Button Button = null!;

    private readonly AdvertWait wait = new();

    public override bool RefreshBtn()
    {
        RefreshWatchAd();
        return Object.ActiveSelf;
    }

    public void RefreshWatchAd()
    {
        wait.IsWaiting = !AdvertisementManager.IsShowLobbyAd();
        Object.SetActive(!wait.IsWaiting);
    }

    public void EnableButton() => Object.SetActive(true);

    public void DisableButton() => Object.SetActive(false);

    public void OnWatchAd()
    {
        if (!AdvertisementManager.IsShowLobbyAd())
        {
            UIPopCommonWarning.CreateView("WATCH_AD_INTERNET_ERROR", "", "", "", true)?.Open();
            return;
        }
        Button.Interactable = false;
        var advert = MonetizationRewarded.Create(EPlacement.VIPDoubleLobby);
        advert.OnVideoSuccessEvent += OnVideoSuccess;
        advert.OnVideoClosedEvent += CheckVideoButton;
        advert.OnVideoFailedEvent += CheckVideoButton;
        advert.ClickAd();
    }

    public void CheckVideoButton()
    {
        if (!this.Alive())
            return;
        Button.Interactable = true;
        RefreshWatchAd();
    }

    /// <summary>Called by the bar in every frame: a hidden button has no frames of its own.</summary>
    public void LookForVideo()
    {
        if (wait.HasCome())
            EnableButton();
    }

    protected override void OnCreate() => TamberEventManager.AddListener<WatchAdRefreshEvent>(OnRefresh);

    protected override void OnDestroy() => TamberEventManager.RemoveListener<WatchAdRefreshEvent>(OnRefresh);

    private void OnVideoSuccess(double revenue, string precision)
    {
        AdvertReward.Grant(AdvertisementManager.GetLobbyAdReward(), ERewardedAdPosition.Lobby, CheckVideoButton);
        AnalyticsUtility.AdRevenue("EnterScene", revenue, precision);
    }

    private void OnRefresh(WatchAdRefreshEvent _) => RefreshWatchAd();
}
