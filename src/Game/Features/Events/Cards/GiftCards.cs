using Quorvel.CoreUtil;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Leads to the calendar.</summary>
public sealed class UICalRewardEventBlock : UIEventCardBase
{
    protected override RedpointType? Badge => RedpointType.CalenardRewards_Redpoint;

    public void InitView() => RedpointManager.Instance.TriggerRedpoint(RedpointEventType.CalenardRewardRefresh);
}

/// <summary>Leads to the hourly gifts.</summary>
public sealed class UIEventDailyCheckIn : UIEventCardBase
{
    [Field] private Button _Button = null!;

    private bool _startCountDown;

    protected override RedpointType? Badge => RedpointType.DailyCheckIn_Redpoint;

    public bool CanCollect() => !OnlineTimeManager.Instance.IsAllRewardClaimed();

    public void InitView()
    {
        var times = OnlineTimeManager.Instance;
        var isWaiting = !times.HasClaimedEnabled(false) || (PlayerDataManager.Instance.HasSubscriptionRights && !times.HasClaimedEnabled(true));
        _startCountDown = !isWaiting && times.StartOnlineTime();
        _Button.Interactable = isWaiting || _startCountDown;
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.DailyCheckInRefresh);
    }

    protected override void OnEnable()
    {
        this.Listen<PopOnlineTimeRewardRefreshEvent>(OnRefresh);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
    }

    protected override void OnUpdate()
    {
        if (!_startCountDown || OnlineTimeManager.Instance.NextRewardMillSeconds() >= 1)
            return;
        InitView();
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.GetDailyCheckInReward);
    }

    private void OnSubscription(PurchaseSubscriptionEvent _) => InitView();

    private void OnRefresh(PopOnlineTimeRewardRefreshEvent _) => InitView();
}

/// <summary>Leads to an advert with a reward, and counts down to the next one.</summary>
public sealed class UIEventWatchAd : UIEventCardBase
{
    [Field] private Button _ButtonBig = null!;
    [Field] private SceneObject NormalGroup = null!;
    [Field] private SceneObject CountDownGroup = null!;
    [Field] private UITextLocalization CountDownTimeTxt = null!;

    private readonly AdvertWait wait = new();
    private bool HasCountDown = true;

    protected override RedpointType? Badge => RedpointType.Watch_Lobby_Ad_Redpoint;

    public void InitView()
    {
        AnalyticsUtility.UpdateAdsABTestProperty();
        HasCountDown = AdvertisementManager.GetVIPDoubleLobbyADLeftTime() >= 1;
        NormalGroup.SetActive(!HasCountDown);
        CountDownGroup.SetActive(HasCountDown);
        RefreshCountDown();
        CheckVideoButton();
    }

    public void RefreshCountDown()
    {
        if (!HasCountDown)
            return;
        StopAllRoutines();
        if (AdvertisementManager.GetVIPDoubleLobbyADLeftTime() < 1)
        {
            TamberEventManager.Raise(new WatchAdRefreshEvent());
            return;
        }
        AdvertisementManager.SetVIPDoubleLobbyADLeftDayString(CountDownTimeTxt);
        if (Object.ActiveInHierarchy)
            StartRoutine(CountOneSecond());
    }

    public void CheckVideoButton()
    {
        wait.IsWaiting = !AdvertisementManager.IsShowLobbyAd();
        _ButtonBig.Interactable = !wait.IsWaiting;
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.WatchAd);
    }

    public void EnableButton() => _ButtonBig.Interactable = true;

    public void DisableButton() => _ButtonBig.Interactable = false;

    public void WatchAd()
    {
        if (Load<UIPopWatchADReward>(nameof(UIPopWatchADReward)) is not { } view)
            return;
        view.InitLobbyView(ERewardedAdPosition.Events);
        view.Open();
    }

    protected override void OnEnable()
    {
        this.Listen<WatchAdRefreshEvent>(OnRefresh);
        RefreshCountDown();
    }

    protected override void OnDisable() => StopAllRoutines();

    protected override void OnUpdate()
    {
        if (!HasCountDown && wait.HasCome())
            EnableButton();
    }

    private System.Collections.IEnumerator CountOneSecond()
    {
        yield return Wait.Seconds(1);
        RefreshCountDown();
    }

    private void OnRefresh(WatchAdRefreshEvent _) => InitView();
}
