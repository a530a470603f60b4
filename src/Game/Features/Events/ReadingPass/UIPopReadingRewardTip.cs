using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The rules of the pass.</summary>
public sealed class UIPopReadingRewardTip : UIOrvaneAnimView
{
    [Field] private UITextLocalization LeftTime = null!, PriceText = null!;
    [Field] private SceneObject Content = null!;

    /// <summary>What the upgrade costs, where it is sold.</summary>
    [Field] private SceneObject Upgrade = null!;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        StartRoutine(Countdown.Run(PlayerDataManager.Instance.GetaLeftReadingRewardTime,
            () => ActivitiesManager.Instance.SetReadingRewardLeftDayString(LeftTime, false), ActivitiesManager.Instance.CountDownEnd));
        ShowUpgrade();
    }

    protected override void OnEnable() => this.Listen<InitializeSuccessEvent>(OnPrices);

    private void OnPrices(InitializeSuccessEvent _) => ShowUpgrade();

    private void ShowUpgrade()
    {
        if (DataEntityManager.Instance.GetStoreInfoData(ActivitiesManager.ReadingLicensePurchaseId) is not { } row)
        {
            LogUtil.Error(ActivitiesManager.ReadingLicensePurchaseId + " not have storeInfo!");
            return;
        }
        Upgrade.SetActive(!GameServerAddress.IsShared);
        StorePrice.Show(PriceText, row.ProductIdChannel, "READINGREWARD_ONLY");
        Layout.RebuildNow(Content);
    }
}
