using System.Globalization;
using Quorvel.RedpointSystem;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A box was bought, and the player has what it held.</summary>
/// <param name="itemList">What is in every box, then what was drawn.</param>
public sealed class BuySecretBoxPackageSuccessEvent(string productId, List<ItemGroup> itemList) : TamberGameEvent
{
    public readonly string ProductId = productId;
    public readonly List<ItemGroup> ItemList = itemList;

    /// <summary>Somebody shows the player these things.</summary>
    public bool IsShown { get; set; }
}

/// <summary>A few boxes, bought one by one, with gifts for those who open several.</summary>
public sealed class UIPopSecretBox : UIOrvaneAnimView
{
    private const float BarSeconds = 1;

    [Field] private Image ProgressCompleteBar = null!;
    [Field] private UISecretBoxProgressCell ProgressPointPrefab = null!;
    [Field] private SceneObject PointsArea = null!;
    [Field] private float progressMaxWidth = 944;

    /// <summary>In the order of their opening.</summary>
    [Field] private List<UISecretBox> BoxList = [];

    [Field] private Button BuyOneBtn = null!, InfoBtn = null!, UnknownRewardBtn = null!;
    [Field] private Label BoxDiamondCount = null!, MaxMysteryDiamondCount = null!;
    [Field] private UITextLocalization TotalBuyBoxCountText = null!, PriceText = null!, TimeText = null!;
    [Field] private SceneObject BuyArea = null!, BuyFinishArea = null!;

    private readonly List<UISecretBoxProgressCell> points = [];
    private EntityActivitySecretBox.Data? SecretBoxSetting;
    private List<int> ClaimedProgressRewardIds = [];
    private int totalPurchaseBoxCount;
    private EntityPackage.Data? package;
    private bool isInPurchaseProgress;

    /// <summary>Shows what the box held that is just opening.</summary>
    private Action? OpenBoxAnimationCallBackEvent;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override void Show()
    {
        base.Show();
        RefreshData();
        RefreshView(false);
        package = Tables.GetActivityPackageData(Tables.SecretBoxProductId ?? "");
        RefreshLocalizedPrice();
        OrvaneIAPUtility.Instance.RetryInitPurchase();
        StartRoutine(Countdown.Run(static () => Activities.GetSecretBoxLeftTime(), () => Activities.SetSecretBoxLeftDayString(TimeText, false), Close));
    }

    public override void Close()
    {
        // Whoever doesn't wait for the box to open still sees what was in it.
        OnOpenBoxAnimationCallBackEvent();
        base.Close();
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.SecretBox);
    }

    public void RefreshData()
    {
        SecretBoxSetting = Tables.GetActivitySecretBox(Player.SecretBoxEventId ?? "");
        ClaimedProgressRewardIds = [.. Player.SecretBoxEvent.ProgressRewardClaimedList ?? []];
        totalPurchaseBoxCount = Player.SecretBoxEvent.OpenBoxCount;
    }

    /// <param name="isAnimated">A box was just bought.</param>
    public void RefreshView(bool isAnimated)
    {
        RefreshProgress(isAnimated);
        RefreshBoxes(isAnimated);
        var isSoldOut = Player.HasBoughtAllSecretBoxes();
        BuyArea.SetActive(!isSoldOut);
        BuyFinishArea.SetActive(isSoldOut);
    }

    public void RefreshProgress(bool isAnimated)
    {
        foreach (var point in points)
            point.Object.Destroy();
        points.Clear();
        if (SecretBoxSetting is not { } row)
            return;
        var targets = row.ProgressPointTarget;
        for (var i = 0; i < targets.Count; i++)
        {
            var state = totalPurchaseBoxCount < targets[i] ? SecretBoxProgressCellState.Normal
                : ClaimedProgressRewardIds.Contains(i) ? SecretBoxProgressCellState.Claimed : SecretBoxProgressCellState.CanClaim;
            var point = ProgressPointPrefab.Instantiate(PointsArea);
            point.Object.SetActive(true);
            point.Object.Box.AnchoredPosition = point.Object.Box.AnchoredPosition with { X = progressMaxWidth * (i + 1) / targets.Count };
            point.RefreshCell(targets[i], row.ProgressPointRewardId[i], row.ProgessPointRewardCount[i], i, state, OnClaimRewardComplete);
            points.Add(point);
        }
        var share = ShareOfWay(targets, totalPurchaseBoxCount);
        if (isAnimated)
            ProgressCompleteBar.FillTo(share, BarSeconds).OwnedBy(this);
        else
            ProgressCompleteBar.FillAmount = share;
    }

    /// <summary>Every gift is as far from the next, however many boxes lie between them.</summary>
    internal static float ShareOfWay(List<int> targets, int opened)
    {
        var reached = targets.Count(target => opened >= target);
        if (reached == targets.Count)
            return 1;
        var last = reached == 0 ? 0 : targets[reached - 1];
        return (reached + (float)(opened - last) / (targets[reached] - last)) / targets.Count;
    }

    /// <param name="openOne">The last one that was bought opens before the player's eyes.</param>
    public void RefreshBoxes(bool openOne)
    {
        for (var i = 0; i < BoxList.Count; i++)
        {
            if (openOne && totalPurchaseBoxCount == i + 1)
                BoxList[i].OpenBox(OnOpenBoxAnimationCallBackEvent);
            else
                BoxList[i].SetBoxState(i < totalPurchaseBoxCount);
            BoxList[i].IsNext = i == totalPurchaseBoxCount;
        }
        if (SecretBoxSetting is not { } row)
            return;
        BoxDiamondCount.Text = CountText.Times(row.BoxRewardDiamond);
        MaxMysteryDiamondCount.Text = row.RandomRewardId.Zip(row.RandomRewardCount).Where(static reward => reward.First == (int)Item.Diamond)
            .Select(static reward => reward.Second).DefaultIfEmpty(0).Max().ToString();
        TotalBuyBoxCountText.SetParam("COUNT", totalPurchaseBoxCount.ToString());
        TotalBuyBoxCountText.SetParam("ALL", row.BoxCount.ToString(), refresh: true);
    }

    public void RefreshLocalizedPrice()
    {
        if (package is null)
            return;
        var product = Tables.GetChannelProductID(package);
        // The store knows no price for what has no name there.
        PriceText.AsItIs = product.Length == 0;
        if (PriceText.AsItIs)
            PriceText.text = string.Create(CultureInfo.InvariantCulture, $"${package.PriceUSD / 100m}");
        else
            StorePrice.Show(PriceText, product, "SECRET_BOX_BUY");
    }

    public void OnBuyOneBtnClick()
    {
        if (OpenBoxAnimationCallBackEvent is not null)
        {
            // First what is in the last one: it would come in front of the question about the next.
            OnOpenBoxAnimationCallBackEvent();
            return;
        }
        if (SecretBoxSetting is not { } row || totalPurchaseBoxCount >= row.BoxCount || !Activities.IsSecretBoxActive())
            return;
        isInPurchaseProgress = true;
        Activities.BuySecretBox(PayOrigin.Lobby_Other, Tables.SecretBoxProductId ?? "");
    }

    public void OnInfoBtnClick()
    {
        if (SecretBoxSetting is not { } row || WindowManager.Instance?.LoadPanel<UIPopSecretBoxTipPanel>(nameof(UIPopSecretBoxTipPanel)) is not { } panel)
            return;
        panel.SetData(row.RandomRewardId, row.RandomRewardCount, row.RandomRewardPercentage);
        panel.Open();
    }

    public void OnClaimRewardComplete()
    {
        if (!this.Alive())
            return;
        RefreshData();
        RefreshView(false);
    }

    public void OnOpenBoxAnimationCallBackEvent()
    {
        var show = OpenBoxAnimationCallBackEvent;
        OpenBoxAnimationCallBackEvent = null;
        show?.Invoke();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ProgressPointPrefab.Object.SetActive(false);
        BuyOneBtn.Clicked.AddListener(OnBuyOneBtnClick);
        InfoBtn.Clicked.AddListener(OnInfoBtnClick);
        UnknownRewardBtn.Clicked.AddListener(OnInfoBtnClick);
    }

    protected override void OnEnable()
    {
        this.Listen<SecretBoxEventOpenOrCloseEvent>(OnActivity);
        this.Listen<InitializeSuccessEvent>(OnPrices);
        this.Listen<BuySecretBoxPackageSuccessEvent>(OnBuySecretBoxPackageSuccessEvent);
        this.Listen<PurchaseFailedEvent>(OnPurchaseFailed);
    }

    private void OnActivity(SecretBoxEventOpenOrCloseEvent _)
    {
        if (!Activities.IsSecretBoxActive())
        {
            Close();
            return;
        }
        RefreshData();
        RefreshView(false);
    }

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();

    private void OnBuySecretBoxPackageSuccessEvent(BuySecretBoxPackageSuccessEvent box)
    {
        if (!isInPurchaseProgress)
            return;
        isInPurchaseProgress = false;
        box.IsShown = true;
        OpenBoxAnimationCallBackEvent = () => UIPopCommonReward.PopReward(box.ItemList, null, null);
        RefreshData();
        RefreshView(true);
    }

    private void OnPurchaseFailed(PurchaseFailedEvent _) => isInPurchaseProgress = false;
}
