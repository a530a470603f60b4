using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Sells the card that pays diamonds at once and every day for a month, and extends one that runs.</summary>
public sealed class UIPopDiamondCard : UIOrvaneAnimView
{
    [Field] private string PurchaseId = "DiamondCard";
    [Field] private UITextLocalization Title = null!, ActivateText = null!, ExtendText = null!, ExtendTipText = null!, TagText = null!;
    [Field] private Label ExchangeCount = null!, ImmediateCount = null!, DailyCount = null!;
    [Field] private SceneObject Activate = null!, Extend = null!, Tag = null!;

    private EntityStoreInfo.Data? storeInfo;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        storeInfo = DataEntityManager.Instance.GetStoreInfoData(PurchaseId);
        Title.text = storeInfo?.Name ?? "";
        RefreshLocalizedPrice();
        Tag.SetActive(!string.IsNullOrEmpty(storeInfo?.Tag));
        TagText.text = storeInfo?.Tag ?? "";
        ExchangeCount.Text = CountText.Of(DataEntityManager.Instance.GetKVInt("DiamondCardExchange"));
        ImmediateCount.Text = $"{storeInfo?.ItemCountList.FirstOrDefault()}";
        DailyCount.Text = $"{DataEntityManager.Instance.GetKVInt("DiamondCardDaily")}";
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public void RefreshLocalizedPrice()
    {
        if (storeInfo is null)
            return;
        var isActive = PlayerDataManager.Instance.IsDiamondCardActive;
        Activate.SetActive(!isActive);
        Extend.SetActive(isActive);
        StorePrice.Show(isActive ? ExtendText : ActivateText, storeInfo.ProductIdChannel, isActive ? "DIACARDBTN_EXT" : "DIACARDBTN_ACT");
        if (isActive)
            ExtendTipText.SetParam("LEFTTIME", $"{(PlayerDataManager.Instance.DiamondCardExpireTime - TimeUtil.UtcNow).Days}", refresh: true);
    }

    public void OnPurchaseDiamondCard()
    {
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        Close();
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(storeInfo, PayOrigin.Lobby_Other);
    }

    protected override void OnEnable() => this.Listen<InitializeSuccessEvent>(OnPrices);

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();
}
