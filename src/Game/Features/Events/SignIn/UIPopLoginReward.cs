using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The day's coins, more of them for subscribers.</summary>
public sealed class UIPopLoginReward : UIOrvaneAnimView, IPointerClick
{
    private const string Gift = "LoginReward";

    [Field] private UITextLocalization Count = null!;
    [Field] private Button NormalButton = null!;
    [Field] private Image NormalIcon = null!;
    [Field] private UITextLocalization NormalCount = null!;
    [Field] private Image VIPIcon = null!;
    [Field] private UITextLocalization VIPCount = null!;

    /// <summary>Has a link to what subscribers get.</summary>
    [Field] private Label? Tips;

    [Field] private UITextLocalization? VIP;
    [Field] private SceneObject mainLayout = null!;
    [Field] private RewardFlight Flight = new();
    [Field] private SceneObject CoinPoint = null!;

    private int NormalCoinCount, VIPCoinCount;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Show()
    {
        base.Show();
        RefreshView();
    }

    public void RefreshView()
    {
        NormalCoinCount = DataEntityManager.Instance.GetKVInt("LoginReward");
        VIPCoinCount = DataEntityManager.Instance.GetKVInt("VIPLoginRewardMultiple") * NormalCoinCount;
        NormalCount.text = CountText.Times(NormalCoinCount);
        VIPCount.text = CountText.Times(VIPCoinCount);
        Count.text = CountText.Times(Player.HasSubscriptionRights ? VIPCoinCount : NormalCoinCount);
        NormalButton.Object.SetActive(!Player.HasSubscriptionRights);
        if (VIP.Alive())
            VIP.text = "DAILYREWARD_VIPTAG";
        Layout.RebuildNow(mainLayout);
    }

    public void OnNormalButton() => Claim(NormalCoinCount, NormalIcon, "Normal");

    public void OnVIPButton()
    {
        if (Player.HasSubscriptionRights)
            Claim(VIPCoinCount, VIPIcon, "VIP");
        else
            OpenVIPIntroductionView();
    }

    /// <summary>The popup closes when the coin has reached its counter.</summary>
    public void ShowFlyAnim(Image flyObject) => Flight.FlyCoin(flyObject, CoinPoint, () =>
    {
        if (this.Alive())
            Close();
    });

    public void OpenVIPIntroductionView() => UISubviewVIPIntroduction.OpenAsPopup();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Tips.Alive() && Tips.LinkAt(pointer.Position) is not null)
            OpenVIPIntroductionView();
    }

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    private void OnSubscription(PurchaseSubscriptionEvent _) => RefreshView();

    private void Claim(int coins, Image icon, string kind)
    {
        if (Player.IsDailyLoginRewardClaimed)
            return;
        DisableAllButtons();
        var claim = Player.NameOfToday(Gift);
        Player.AddItems([new ItemGroup(Item.Coin, coins)], false, claim, (_, _, _) =>
        {
            Player.IsDailyLoginRewardClaimed = claim == Player.NameOfToday(Gift);
            TaskManager.Instance.TriggerTask(new LoginRewardsTaskEvent());
            Player.UpdateDirtyFlag();
            if (this.Alive())
                ShowFlyAnim(icon);
        }, () =>
        {
            LogUtil.Error($"[UIPopLoginReward] [{kind}] Update Coin Failed!");
            EnableAllButtons();
        }, ItemSource.res_dailylogin, -1);
    }
}
