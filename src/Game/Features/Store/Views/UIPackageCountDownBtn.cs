namespace Quorvel.UI;

/// <summary>Leads from the lobby's edge to the running offer, until it is bought or over.</summary>
public sealed class UIPackageCountDownBtn() : LobbyActivityBtn(Offer)
{
    private static readonly LobbyActivity Offer = new(nameof(UIPopPackage), static () => Offers.GetLobbyPackage() is not null,
        // Any other pack ends the offer, too.
        static () => Offers.GetLobbyPackage() is null ? 0 : Offers.GetCloseTime(),
        static (label, _) => label.ShowWords(ActivitiesManager.Clock(Offers.GetCloseTime())));

    /// <summary>For the one-time offers, and for all others.</summary>
    [Field] private SceneObject PackageImage1 = null!, PackageImage2 = null!;

    private EntityPackage.Data? shown;

    private static PackageManager Offers => PackageManager.Instance;

    public override bool RefreshBtn()
    {
        shown = Offers.GetLobbyPackage();
        RefreshShow();
        return base.RefreshBtn();
    }

    public override void RefreshShow()
    {
        PackageImage1.SetActive(!Offers.IsTimeLimited);
        PackageImage2.SetActive(Offers.IsTimeLimited);
    }

    public override void OnBtn() => OnPackageBtn();

    public void OnPackageBtn() => DisplayPackageView(0);

    /// <param name="costAmount">Diamonds that the player needs.</param>
    public void DisplayPackageView(int costAmount)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopPackage>(nameof(UIPopPackage)) is not { } view)
            return;
        view.SetNeededDiamond(costAmount);
        view.Open();
    }

    protected override void OnEnable()
    {
        this.Listen<BuyPackageSuccessEvent>(OnBought);
        base.OnEnable();
    }

    private void OnBought(BuyPackageSuccessEvent purchase)
    {
        if (purchase.ProductId == shown?.ProductId)
            Object.SetActive(false);
    }
}
