using System.Numerics;
using Quorvel.RedpointSystem;

namespace Quorvel.UI;

/// <summary>Sells the one package of the running activity.</summary>
public sealed class UIPopActivityLimitedPack : UIOrvaneAnimView
{
    private const float DiamondScale = 0.74f;

    [Field] private UITextLocalization PackageName = null!, Description = null!, CountDownObjText = null!, Price = null!;

    /// <summary>In the order of the goods, like the pictures.</summary>
    [Field] private List<Label> GainCountText = [];

    [Field] private List<Image> GainIcons = [];

    [Field] private Sprite? DiamondIcon;

    private EntityPackage.Data? PackageInfo;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    public override void Show()
    {
        base.Show();
        Refresh();
        OrvaneIAPUtility.Instance.RetryInitPurchase();
        Activities.IsLimitedPackClick = true;
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.LimitedPack);
    }

    public void SetPackage(EntityPackage.Data row)
    {
        PackageInfo = row;
        PackageName.text = row.Name;
        Description.text = row.Desc;
        RefreshCountDown();
        for (var i = 0; i < Math.Min(GainCountText.Count, row.ItemList.Count); i++)
        {
            var pack = row.ItemList[i] == (int)Item.BonusPack ? DataEntityManager.Instance.GetBonusPack(row.ItemCountList[i]) : null;
            var diamonds = pack is null ? 0 : UserImageManager.Instance.PriceOfOwned(row.ItemCountList[i]);
            var isOwned = diamonds > 0 && !UserImageManager.Instance.HasNew(row.ItemCountList[i]);
            GainCountText[i].Text = CountText.Of(isOwned ? diamonds : pack?.ShownCount ?? row.ItemCountList[i]);
            if (pack is not null)
            {
                GainIcons[i].Sprite = isOwned ? DiamondIcon : DataEntityManager.Instance.GetBonusPackIcon(pack.Icon);
                // Things have more air around them.
                GainIcons[i].Object.LocalScale = Vector2.One * (isOwned ? DiamondScale : 1);
            }
            if (diamonds > 0)
                Description.text = "PACKAGE_OWNED";
        }
        RefreshLocalizedPrice();
    }

    public void RefreshCountDown()
    {
        StopAllRoutines();
        StartRoutine(Countdown.Run(static () => Activities.GetLimitedPackLeftTime(), () => Activities.SetLimitedPackLeftDayString(CountDownObjText, false), Close));
    }

    public void RefreshLocalizedPrice()
    {
        if (PackageInfo is { } row)
            StorePrice.Show(Price, DataEntityManager.Instance.GetChannelProductID(row), "INGAME_PURCHASE_PRICE");
    }

    public void OnPackage()
    {
        Close();
        Activities.BuyLimitedPack(PayOrigin.Lobby_Other);
    }

    public void OpenStore() => UIPopStore.OpenAt(Item.Diamond);

    protected override void OnEnable()
    {
        this.Listen<LimitedPackOpenOrCloseEvent>(OnActivity);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private void Refresh()
    {
        if (Activities.IsLimitedPackActive() && Activities.LimitedPackPackageConfig is { } row)
            SetPackage(row);
        else
            Close();
    }

    private void OnActivity(LimitedPackOpenOrCloseEvent _) => Refresh();

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();
}
