using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The offer on screen has run out.</summary>
public sealed class PackageCountDownOverEvent : TamberGameEvent;

/// <summary>What an offer holds, what it costs, and how long it stands.</summary>
public sealed class UIPackage : Component
{
    [Field] private UITextLocalization PackageName1_1 = null!;
    [Field] private UITextLocalization Description = null!;
    [Field] private SceneObject CountDownObj = null!;
    [Field] private Label CountDownObjText = null!;
    [Field] private SceneObject Tag = null!;
    [Field] private UITextLocalization TagText = null!;
    [Field] private UITextLocalization Price = null!;
    [Field] private SceneObject GainSingle = null!, GainDouble = null!;
    [Field] private Label GainCountSingleText = null!;

    /// <summary>In the order of the goods.</summary>
    [Field] private List<Label> GainCountText = [];

    [Field] private Button PackageButton1 = null!;

    private string productId = "";

    public UIEvent Bought => PackageButton1.Clicked;

    public void SetPackage(EntityPackage.Data row)
    {
        Show(row.Name, row.Desc, row.Tag, DataEntityManager.Instance.GetChannelProductID(row));
        var isSingle = row.ItemList.Count == 1;
        GainSingle.SetActive(isSingle);
        GainDouble.SetActive(!isSingle);
        GainCountSingleText.Text = CountText.Of(row.ItemCountList[0]);
        foreach (var (label, item, count) in GainCountText.Zip(row.ItemList, row.ItemCountList))
            label.Text = CountText.Of(item == (int)Item.BonusPack ? DataEntityManager.Instance.GetBonusPack(count)?.ShownCount ?? 1 : count);
        RefreshCountDown();
    }

    public void RefreshCountDown()
    {
        CountDownObj.SetActive(true);
        StopAllRoutines();
        StartRoutine(Countdown.Run(PackageManager.Instance.GetCloseTime, () => CountDownObjText.Text = ActivitiesManager.Clock(PackageManager.Instance.GetCloseTime()),
            static () => TamberEventManager.Raise(new PackageCountDownOverEvent())));
    }

    public void SetStorePackage(EntityStoreInfo.Data row)
    {
        var isFirst = row.FirstSwitch && PlayerDataManager.Instance.IsFirstStorePay(row.ProductId);
        Show(row.Name, row.Desc, isFirst ? row.FirstTag : row.Tag, row.ProductIdChannel);
        GainSingle.SetActive(true);
        GainDouble.SetActive(false);
        GainCountSingleText.Text = CountText.Of((isFirst ? row.FirstItemCountList : row.ItemCountList)[0]);
        CountDownObj.SetActive(false);
    }

    public void RefreshLocalizedPrice()
    {
        if (productId.Length > 0)
            StorePrice.Show(Price, productId, "INGAME_PURCHASE_PRICE");
    }

    protected override void OnEnable() => this.Listen<InitializeSuccessEvent>(OnPrices);

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();

    private void Show(string name, string description, string tag, string channelProductId)
    {
        Object.SetActive(true);
        productId = channelProductId;
        PackageName1_1.text = name;
        Description.text = description;
        Tag.SetActive(tag.Length > 0);
        TagText.text = tag;
        RefreshLocalizedPrice();
    }
}
