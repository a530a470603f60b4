using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Sells what reading has saved, as diamonds.</summary>
public sealed class UIPopPiggyBank : UIOrvaneAnimView
{
    /// <summary>Says what fills the bank.</summary>
    [Field] private UIWarningPlane WarningPlane = null!;

    [Field] private float WarningPlaneDuration = 10;
    [Field] private SceneObject ScoreRoot = null!;
    [Field] private UITextLocalization ScoreCount = null!, ClaimText = null!, TimeText = null!;
    [Field] private Button ClaimBtn = null!;

    private EntityStoreInfo.Data? storeInfo;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    public override void Show()
    {
        base.Show();
        storeInfo = DataEntityManager.Instance.GetStoreInfoData(ActivitiesManager.PiggyBankPurchaseId);
        RefreshLocalizedPrice();
        ScoreCount.text = CountText.Times(PlayerDataManager.Instance.PiggyBankScore);
        OrvaneIAPUtility.Instance.RetryInitPurchase();
        // An empty bank is nothing to buy.
        ClaimBtn.Interactable = Activities.ExchangeScoreToDiamond() > 0;
        StartRoutine(Countdown.Run(static () => Activities.GetPiggyBankLeftTime(),
            () => Activities.SetPiggyBankLeftDayString(TimeText), () => ClaimBtn.Interactable = false));
        RecordTween(Tweens.Call(0.1f, () => Layout.RebuildNow(ScoreRoot)));
    }

    public override void PreShow()
    {
        base.PreShow();
        TamberEventManager.Raise(new ChangeTopBarStateEvent(_topBarState));
    }

    public override void Close()
    {
        base.Close();
        WarningPlane.Close();
    }

    public void OnTipButton() => WarningPlane.OpenWithDuration(WarningPlaneDuration);

    public void OnClaimButton() => Activities.BuyPiggyBank(PayOrigin.Lobby_Other);

    protected override void OnEnable()
    {
        this.Listen<PurchasePiggyBankSuccessEvent>(OnBought);
        this.Listen<PiggyBankOpenOrCloseEvent>(OnActivity);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private void RefreshLocalizedPrice()
    {
        if (storeInfo is not null)
            StorePrice.Show(ClaimText, storeInfo.ProductIdChannel, "PIGGYBANK_BUY");
    }

    private void OnBought(PurchasePiggyBankSuccessEvent _) => Close();

    private void OnActivity(PiggyBankOpenOrCloseEvent _) => Close();

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();
}
