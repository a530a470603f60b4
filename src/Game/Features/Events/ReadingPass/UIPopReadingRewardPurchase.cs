namespace Quorvel.UI;

/// <summary>Sells the upgrade, which holds for the whole season.</summary>
public sealed class UIPopReadingRewardPurchase : UIOrvaneAnimView
{
    [Field] private UITextLocalization UpgradeText = null!, PriceText = null!;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        RefreshLocalizedPrice();
    }

    public void OnPurchaseButton()
    {
        if (!UISubviewReadingReward.IsOver())
            ActivitiesManager.Instance.BuyReadingLicense(PayOrigin.Lobby_Other);
    }

    protected override void OnEnable()
    {
        this.Listen<ReadingRewardLicenseSuccessEvent>(OnBought);
        this.Listen<ReadingRewardOpenOrCloseEvent>(OnSeason);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private void RefreshLocalizedPrice()
    {
        if (DataEntityManager.Instance.GetStoreInfoData(ActivitiesManager.ReadingLicensePurchaseId) is not { } row)
            return;
        StorePrice.Show(UpgradeText, row.ProductIdChannel, "READINGREWARD_PURCHASE_BTN_TEXT", isAbovePrice: true);
        StorePrice.Show(PriceText, row.ProductIdChannel, "READINGREWARD_ONLY");
    }

    private void OnBought(ReadingRewardLicenseSuccessEvent _) => Close();

    /// <summary>The offer was for the gifts of the season that has ended.</summary>
    private void OnSeason(ReadingRewardOpenOrCloseEvent _) => Close();

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();
}
