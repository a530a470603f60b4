using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>
/// Offers a package, or diamonds when none is on offer. Closed in a story without a purchase it leads to the store and raises
/// <see cref="StoryPaymentCloseEvent"/>.
/// </summary>
public sealed class UIPopPackage : UIOrvaneAnimView
{
    /// <summary>For the one-time offers, and for all others.</summary>
    [Field] private UIPackage Package1 = null!, Package2 = null!;

    private EntityPackage.Data? PackageInfo;
    private EntityStoreInfo.Data? StoreInfo;
    private bool isPay;

    /// <summary>In a story it comes from a price that the reader can't pay. Whoever taps there once more, since nothing seems to happen, means no purchase.</summary>
    protected override float UnreadSeconds => BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby ? base.UnreadSeconds : 1.1f;

    /// <summary>What the option costs. The offer is the same for all.</summary>
    public void SetNeededDiamond(int count) { }

    public override void Show()
    {
        base.Show();
        Package1.Object.SetActive(false);
        Package2.Object.SetActive(false);
        PackageInfo = PackageManager.Instance.GetRecommendPackage(true);
        if (PackageInfo is not null)
            (PackageManager.Instance.IsTimeLimited ? Package2 : Package1).SetPackage(PackageInfo);
        else if ((StoreInfo = PackageManager.Instance.GeStoreInfoByHistoryPayment()) is not null)
            Package2.SetStorePackage(StoreInfo);
        else
        {
            // The tables sell no diamonds at all.
            Close();
            return;
        }
        AnalyticsUtility.TimeLimitPack(PackageInfo?.ProductIdGP ?? StoreInfo?.ProductIdChannel ?? "");
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public void OnPackage()
    {
        if (isPay)
            return;
        isPay = true;
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        Close();
        if (PackageInfo is not null)
            OrvaneIAPUtility.Instance.ProcessShopPackPayment(PackageInfo, PayOrigin.Story_Payment);
        else
            OrvaneIAPUtility.Instance.ProcessShopPackPayment(StoreInfo, PayOrigin.Story_Payment);
    }

    public void OpenStore() => UIPopStore.OpenAt(Item.Diamond);

    public override void PostClose()
    {
        base.PostClose();
        if (isPay || OrvaneSceneDirector.Instance.CurSceneType != ESceneType.Story)
            return;
        OpenStore();
        TamberEventManager.Raise(new StoryPaymentCloseEvent());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Package1.Bought.AddListener(OnPackage);
        Package2.Bought.AddListener(OnPackage);
    }

    protected override void OnEnable() => this.Listen<PackageCountDownOverEvent>(OnCountDownOver);

    private void OnCountDownOver(PackageCountDownOverEvent _) => Close();
}
