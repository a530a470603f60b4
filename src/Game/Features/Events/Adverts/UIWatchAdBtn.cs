namespace Quorvel.UI;

/// <summary>An advert with a reward at a single tap, beside the lobby's pages. There only while one can be watched.</summary>
public sealed class UIWatchAdBtn : LobbyRightBarBtn
{
    private const float SecondsBetweenLooks = 0.5f;

    [Field] private Button Button = null!;

    private bool _waitForVideo;
    private float _timer;

    public override bool RefreshBtn()
    {
        RefreshWatchAd();
        return Object.ActiveSelf;
    }

    public void RefreshWatchAd() => Object.SetActive(AdvertisementManager.IsShowLobbyAd());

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
        _waitForVideo = !AdvertisementManager.IsShowLobbyAd();
        Button.Interactable = true;
        Object.SetActive(!_waitForVideo);
    }

    protected override void OnCreate() => TamberEventManager.AddListener<WatchAdRefreshEvent>(OnRefresh);

    protected override void OnDestroy() => TamberEventManager.RemoveListener<WatchAdRefreshEvent>(OnRefresh);

    protected override void OnUpdate()
    {
        if (!_waitForVideo || (_timer += Time.Delta) <= SecondsBetweenLooks)
            return;
        _timer = 0;
        if (!AdvertisementManager.IsShowLobbyAd())
            return;
        _waitForVideo = false;
        EnableButton();
    }

    private void OnVideoSuccess(double revenue, string precision)
    {
        AdvertReward.Grant(AdvertisementManager.GetLobbyAdReward(), ERewardedAdPosition.Lobby, CheckVideoButton);
        AnalyticsUtility.AdRevenue("EnterScene", revenue, precision);
    }

    private void OnRefresh(WatchAdRefreshEvent _) => RefreshWatchAd();
}
