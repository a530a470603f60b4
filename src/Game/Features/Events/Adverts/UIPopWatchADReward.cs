using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>What the popup says for a kind of advert.</summary>
public sealed class ADDes
{
    [Field] public ERewardedAdType Type;
    [Field] public string LocalizationId = "";
}

/// <summary>Offers diamonds for an advert, twice as many to subscribers, or a missed day of the calendar. Each popup pays once.</summary>
public sealed class UIPopWatchADReward : UIOrvaneAnimView
{
    [Field] private List<ADDes> ADDesList = [];
    [Field] private UITextLocalization Desc = null!;
    [Field] private SceneObject VIPButton = null!;
    [Field] private UITextLocalization VIPRewardCount = null!;
    [Field] private SceneObject ClaimButton = null!;
    [Field] private UITextLocalization ClaimRewardCount = null!;
    [Field] private SceneObject RecoverButton = null!;

    /// <summary>Cover the gold of the adverts where the way past them has it.</summary>
    [Field] private List<SceneObject> Plain = [];

    /// <summary>Past the offer, where it stands in a reader's way.</summary>
    [Field] private SceneObject GoOnButton = null!;

    [Field] private UITextLocalization GoOnText = null!;
    [Field] private SceneObject Content = null!;

    private ERewardedAdType _rewardedAdType;
    private ERewardedAdPosition _rewardedAdPosition;
    private Action? RecoverCallBack;
    private int RewardCount, getDiamondCount;
    private bool _rewarded, _isInWatchAdProgress;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void InitLobbyView(ERewardedAdPosition position)
    {
        _rewardedAdPosition = position;
        ShowView(ERewardedAdType.Lobby);
    }

    /// <summary>For a chapter that was read to its end.</summary>
    /// <param name="wayOn">What the button past it says: where the reader is going.</param>
    public void InitChapterView(string storyCode, int chapterIndex, string wayOn)
    {
        GoOnText.text = wayOn;
        _rewarded = false;
        _rewardedAdPosition = ERewardedAdPosition.ChapterDone;
        ShowView(ERewardedAdType.Chapter);
        SetChapterInfo(storyCode, chapterIndex);
        LoginTimeManager.Instance.WindowsOnTheWay++;
    }

    public void SetChapterInfo(string storyCode, int chapterIndex)
    {
        Desc.SetParam("StoryName", "FULLNAME_" + storyCode, UITextLocalization.EParamKeyType.NonStory);
        Desc.SetParam("ChapterIndex", $"{chapterIndex}", refresh: true);
    }

    /// <param name="callback">After the advert.</param>
    public void InitRecoverView(Action callback)
    {
        RecoverCallBack = callback;
        _rewardedAdPosition = ERewardedAdPosition.Recover;
        ShowView(ERewardedAdType.Recover);
    }

    public void ShowView(ERewardedAdType showType)
    {
        _rewardedAdType = showType;
        Refresh();
    }

    public override void Open() => OpenWith(WindowManager.Instance, overlap: true);

    public void OnClaimButton() => OnWatchAd(RewardCount);

    public void OnVIPButton()
    {
        if (Player.HasSubscriptionRights)
            OnWatchAd(2 * RewardCount);
        else
            UISubviewVIPIntroduction.OpenAsPopup();
    }

    public void OnRecoverButton() => OnWatchAd(0);

    protected override void OnUpdate()
    {
        if (btnClose.Alive() && btnClose.Interactable == _isInWatchAdProgress)
            btnClose.Interactable = !_isInWatchAdProgress;
    }

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    private void OnSubscription(PurchaseSubscriptionEvent _) => Refresh();

    private void Refresh()
    {
        if (ADDesList.Find(entry => entry.Type == _rewardedAdType) is { } words)
            Desc.text = words.LocalizationId;
        else
            LogUtil.Error("[UIPopWatchADReward] Des " + _rewardedAdType + " is not exist!");
        var isRecover = _rewardedAdType == ERewardedAdType.Recover;
        RecoverButton.SetActive(isRecover);
        GoOnButton.SetActive(_rewardedAdType == ERewardedAdType.Chapter);
        Plain.ForEach(cover => cover.SetActive(GoOnButton.ActiveSelf));
        VIPButton.SetActive(!isRecover);
        ClaimButton.SetActive(!isRecover && !Player.HasSubscriptionRights);
        RewardCount = _rewardedAdType == ERewardedAdType.Chapter ? AdvertisementManager.GetChapterAdReward() : AdvertisementManager.GetLobbyAdReward();
        VIPRewardCount.text = CountText.Plus(2 * RewardCount);
        ClaimRewardCount.text = CountText.Plus(RewardCount);
        Layout.RebuildNow(Content);
    }

    private void OnWatchAd(int diamondCount)
    {
        if (_isInWatchAdProgress || _rewarded)
        {
            LogUtil.Warning($"[UIPopWatchADReward] OnWatchAd is in progress or rewarded! {_isInWatchAdProgress}/{_rewarded}");
            return;
        }
        getDiamondCount = diamondCount;
        var placement = AdvertisementManager.GetEPlacement(_rewardedAdType);
        if (!MonetizationUtility.IsReadyForPlacement(placement))
        {
            UIPopCommonWarning.CreateView("WATCH_AD_INTERNET_ERROR", "", "", "", true)?.Open();
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        var advert = MonetizationRewarded.Create(placement);
        advert.OnVideoSuccessEvent += OnVideoSuccess;
        advert.OnVideoClosedEvent += OnVideoEnded;
        advert.OnVideoFailedEvent += OnVideoEnded;
        _isInWatchAdProgress = true;
        advert.ClickAd();
    }

    private void OnVideoSuccess(double revenue, string precision)
    {
        (_isInWatchAdProgress, _rewarded) = (false, true);
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        if (_rewardedAdType == ERewardedAdType.Recover)
        {
            Close();
            AnalyticsUtility.WatchAds(1, _rewardedAdPosition);
            AnalyticsUtility.AdRevenue("Recover", revenue, precision);
            var callback = RecoverCallBack;
            RecoverCallBack = null;
            callback?.Invoke();
        }
        else
        {
            AnalyticsUtility.AdRevenue(_rewardedAdType == ERewardedAdType.Chapter ? "ChapterDone" : "EnterScene", revenue, precision);
            // The story goes on when this popup has gone, so at a chapter's end it waits for the gift.
            if (_rewardedAdType == ERewardedAdType.Lobby)
                Close();
            AdvertReward.Grant(getDiamondCount, _rewardedAdPosition, () =>
            {
                if (_rewardedAdType == ERewardedAdType.Chapter && this.Alive())
                    Close();
            });
        }
        AdvertReward.TellOthers();
    }

    private void OnVideoEnded()
    {
        _isInWatchAdProgress = false;
        Close();
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        AdvertReward.TellOthers();
    }
}
