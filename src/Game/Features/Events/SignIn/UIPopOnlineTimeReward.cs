using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The hourly gifts: a row for everybody, one for subscribers, and the clock to the next.</summary>
public sealed class UIPopOnlineTimeReward : UIOrvaneAnimView
{
    [Field] private List<UIPopOnlineRewardItem> _RewardItems = [];
    [Field] private List<UIPopOnlineRewardItem> _VIPRewardItems = [];

    /// <summary>Where the clock stands, by gift.</summary>
    [Field] private List<SceneObject> _PointList = [];

    [Field] private SceneObject _CountDownObj = null!;
    [Field] private UITextLocalization CountDownText = null!;
    [Field] private RewardFlight Flight = new();
    [Field] private SceneObject CoinPoint = null!;

    /// <summary>Seconds until a gift shows that it was taken.</summary>
    [Field] private float AnimDelay = 0.1f;

    /// <summary>For everybody but subscribers.</summary>
    [Field] private SceneObject BecomeVip = null!;

    /// <summary>Shows while a gift waits.</summary>
    [Field] private SceneObject TapHint = null!;

    private long shownSeconds = -1;
    private int NormalCoinCount;
    private List<int> VIPCoinArray = [];

    private static OnlineTimeManager Times => OnlineTimeManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Show()
    {
        base.Show();
        NormalCoinCount = DataEntityManager.Instance.GetKVInt("OnlineReward");
        VIPCoinArray = DataEntityManager.Instance.GetKVIntArray("VIPOlineRewardMultiple") ?? [];
        InitView(isFirstInit: true);
    }

    public void InitView(bool isFirstInit)
    {
        var enabled = Times.OnlineRewardEnabledCount();
        Fill(_RewardItems, isVip: false);
        Fill(_VIPRewardItems, isVip: true);
        BecomeVip.SetActive(!Player.HasSubscriptionRights);
        TapHint.SetActive(!Times.IsAllEnabledClaimed());
        InitTime();

        void Fill(List<UIPopOnlineRewardItem> items, bool isVip)
        {
            for (var i = 0; i < items.Count; i++)
            {
                var (index, isOpen) = (i, enabled >= i);
                var isCollected = Times.IsRewardCollected(i, isVip);
                items[i].InitView(isOpen, isCollected, CoinsOf(i, isVip), isVip);
                if (isFirstInit)
                    items[i].FirstInView();
                items[i]._RewardButton.Clicked.RemoveAllListeners();
                if (isOpen && !isCollected)
                    items[i]._RewardButton.Clicked.AddListener(() => Claim(index, isVip));
            }
        }
    }

    public void InitTime()
    {
        var isWaiting = Times.StartOnlineTime();
        _CountDownObj.SetActive(isWaiting);
        shownSeconds = -1;
        if (!isWaiting)
            return;
        _CountDownObj.SetParent(_PointList[Math.Min(Times.OnlineRewardEnabledCount() + 1, _PointList.Count - 1)], keepWorldPlace: false);
        ShowTime();
    }

    public void OnNormalButton(int index) => Claim(index, isVip: false);

    public void OnVIPButton(int index) => Claim(index, isVip: true);

    /// <summary>The buttons work again when the coin has reached its counter.</summary>
    public void ShowFlyAnim(Image flyObject, UIPopOnlineRewardItem item)
    {
        Tweens.Call(AnimDelay, item.PlayGet).OwnedBy(item);
        Flight.FlyCoin(flyObject, CoinPoint, () =>
        {
            if (this.Alive())
                EnableAllButtons();
        });
    }

    public void OpenVIPIntroductionView() => UISubviewVIPIntroduction.OpenAsPopup();

    protected override void OnEnable()
    {
        this.Listen<PopOnlineTimeRewardRefreshEvent>(OnRefresh);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
        this.Listen<NewDayEvent>(OnNewDay);
    }

    protected override void OnUpdate()
    {
        if (shownSeconds >= 0)
            ShowTime();
    }

    private int CoinsOf(int index, bool isVip)
    {
        if (!isVip)
            return NormalCoinCount;
        return VIPCoinArray.Count == 0 ? 0 : VIPCoinArray[Math.Clamp(index, 0, VIPCoinArray.Count - 1)];
    }

    private void ShowTime()
    {
        var left = Times.NextRewardMillSeconds();
        if (left < 1)
        {
            UserDataManager.Instance.Save();
            InitView(isFirstInit: false);
            return;
        }
        if (left / 1000 == shownSeconds)
            return;
        shownSeconds = left / 1000;
        CountDownText.SetParam("TIME", ActivitiesManager.Clock(shownSeconds), refresh: true);
    }

    private void Claim(int index, bool isVip)
    {
        if (isVip && !Player.HasSubscriptionRights)
        {
            OpenVIPIntroductionView();
            return;
        }
        DisableAllButtons();
        var coins = CoinsOf(index, isVip);
        var claim = Name();
        Player.AddItems([new ItemGroup(Item.Coin, coins)], false, claim, (_, _, _) =>
        {
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_online), (int)Item.Coin, coins);
            // A gift that is paid after midnight leaves those of the new day alone.
            if (claim == Name())
                Times.FinishOneOnlineTimeReward(index, isVip);
            if (this.Alive())
            {
                InitView(isFirstInit: false);
                var item = (isVip ? _VIPRewardItems : _RewardItems)[index];
                ShowFlyAnim(item._MinIcon, item);
            }
            TamberEventManager.Raise(new PopOnlineTimeRewardCollectEvent());
            RedpointManager.Instance.TriggerRedpoint(RedpointEventType.GetDailyCheckInReward);
        }, EnableAllButtons, ItemSource.res_online, -1);

        string Name() => $"{Player.NameOfToday(isVip ? "OnlineRewardVIP" : "OnlineRewardNormal")}_{index}";
    }

    private void OnSubscription(PurchaseSubscriptionEvent _) => InitView(isFirstInit: false);

    private void OnNewDay(NewDayEvent _) => InitView(isFirstInit: false);

    private void OnRefresh(PopOnlineTimeRewardRefreshEvent _) => InitView(isFirstInit: false);
}
