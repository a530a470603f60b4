using System.Globalization;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Sells puzzle coins, each pack a few times.</summary>
public sealed class UIPopPuzzleShop : UIOrvaneAnimView
{
    [Field] private UITextLocalization CountDownText = null!;

    /// <summary>In the order of the table.</summary>
    [Field] private List<UIPuzzleShopItem> puzzleShopItem = [];

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        RefreshShopView();
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public void RefreshShopView()
    {
        RefreshCountDown();
        for (var i = 0; i < puzzleShopItem.Count; i++)
            puzzleShopItem[i].RefreshShopItem(i);
    }

    public void RefreshCountDown()
    {
        StopAllRoutines();
        StartRoutine(Countdown.Run(static () => Activities.GetPuzzleEventLeftTime(), () => Activities.SetPuzzleEventLeftDayString(CountDownText, false), Close));
    }

    protected override void OnEnable() => this.Listen<PuzzleOpenOrCloseEvent>(OnActivity);

    private void OnActivity(PuzzleOpenOrCloseEvent _)
    {
        if (Activities.IsPuzzleActive())
            RefreshShopView();
        else
            Close();
    }
}

public sealed class UIPuzzleShopItem : Component
{
    /// <summary>Bought, of how many.</summary>
    [Field] private Label BuyLimit = null!;

    [Field] private Label RewardCount1 = null!, RewardCount2 = null!;
    [Field] private UITextLocalization Price = null!;
    [Field] private SceneObject SoldMask = null!;

    private EntityPackage.Data? package;
    private int itemIndex;

    private bool CanBuy => package is not null && PlayerDataManager.Instance.PuzzleEventShopBuyRecord[itemIndex] < package.Time;

    /// <param name="index">Place in the shop, from 0.</param>
    public void RefreshShopItem(int index)
    {
        itemIndex = index;
        package = DataEntityManager.Instance.GetActivityPackageData(DataEntityManager.Instance.GetPuzzleShopProductID(index) ?? "");
        Object.SetActive(package is not null);
        if (package is null)
            return;
        RefreshBuyLimit();
        RefreshRewardCount();
        RefreshLocalizedPrice();
    }

    public void RefreshBuyLimit()
    {
        BuyLimit.Text = $"{PlayerDataManager.Instance.PuzzleEventShopBuyRecord[itemIndex]}/{package?.Time.ToString(CultureInfo.InvariantCulture)}";
        SoldMask.SetActive(!CanBuy);
    }

    public void RefreshRewardCount()
    {
        if (package is not null)
            (RewardCount1.Text, RewardCount2.Text) = (package.ItemCountList[0].ToString(), package.ItemCountList[1].ToString());
    }

    public void RefreshLocalizedPrice()
    {
        if (package is not null && DataEntityManager.Instance.GetChannelProductID(package) is { Length: > 0 } product)
            StorePrice.Show(Price, product);
    }

    public void OnBuyButtonClick()
    {
        if (CanBuy)
            ActivitiesManager.Instance.BuyPuzzlePack(PayOrigin.Lobby_Other, itemIndex);
    }

    protected override void OnEnable()
    {
        this.Listen<InitializeSuccessEvent>(OnPrices);
        this.Listen<BuyPackageSuccessEvent>(OnBought);
    }

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();

    private void OnBought(BuyPackageSuccessEvent _) => RefreshShopItem(itemIndex);
}
