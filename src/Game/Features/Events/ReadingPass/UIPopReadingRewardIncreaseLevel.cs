using System.Globalization;
using Quorvel.UserData;
using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>Sells levels of the pass for diamonds.</summary>
public sealed class UIPopReadingRewardIncreaseLevel : UIOrvaneAnimView
{
    [Field] private string NotEnoughDiamond = "READINGREWARD_INCREASELEVEL_NOT_ENOUGH_DIAMOND", SuccessTitle = "READINGREWARD_INCREASELEVEL_SUCCESS_TITLE",
        SuccessTitles = "READINGREWARD_INCREASELEVEL_SUCCESS_TITLES", SuccessContent = "READINGREWARD_INCREASELEVEL_SUCCESS_CONTENT";

    /// <summary>What the upgrade costs, for those without it.</summary>
    [Field] private UITextLocalization PriceText = null!;

    [Field] private UITextLocalizationInput NumText = null!;
    [Field] private Label CostText = null!;
    [Field] private Color CostEnoughColor = Color.White, CostOverColor = Color.White;

    /// <summary>Gold when the player can pay for it.</summary>
    [Field] private GoldButton Buy = null!;

    private List<EntityReadingReward.Data> RewardList = [];
    private int increaseNum = 1, costDiamond;

    private static int Level => PlayerDataManager.Instance.ReadingRewardLevel;

    /// <summary>The levels that are left to buy.</summary>
    private int Most => RewardList.Count - Level;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        RewardList = DataEntityManager.Instance.LoadReadingRewards();
        ShowUpgrade();
        if (Most > 0)
            Choose(1);
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new RefreshSubviewReadingRewardEvent());
    }

    public void OnMinusButton() => Choose(increaseNum - 1);

    public void OnPlusButton() => Choose(increaseNum + 1);

    public void OnMaxButton() => Choose(Most);

    public void OnBuyButton()
    {
        if (UISubviewReadingReward.IsOver())
            return;
        // When the answer to an earlier try was lost, levels may be paid already, and only the server knows.
        if (PlayerDataManager.Instance.Diamond < costDiamond && !RequestManager.Instance.MayBeDone<RqReadingLicenseUpgrade>())
        {
            UITipCache.Instance.AddTipsDict(NotEnoughDiamond);
            return;
        }
        var levels = increaseNum;
        ActivitiesManager.Instance.RequestUpgradeReadingLicense(increaseNum, costDiamond / Math.Max(1, increaseNum), 0, () =>
        {
            if (UIPopCommonWarningMin.CreateView(SuccessContent, SuccessTitle, "", "", bSingleButton: true) is not { } notice)
                return;
            if (levels > 1)
                notice.RefreshTitleText(SuccessTitles, new Dictionary<string, string> { ["COUNT"] = $"{levels}" });
            notice.RegisterButton(Close, Close);
            notice.Open();
        }, null);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Who types a number and buys at once has seen what it costs.
        NumText.TargetText!.Changed.AddListener(text => Count(Number(text)));
        NumText.TargetText.Ended.AddListener(text => Choose(Number(text)));

        static int Number(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 1;
    }

    protected override void OnEnable()
    {
        this.Listen<InitializeSuccessEvent>(OnPrices);
        this.Listen<ReadingRewardOpenOrCloseEvent>(OnSeason);
    }

    /// <summary>The levels were those of the season that has ended.</summary>
    private void OnSeason(ReadingRewardOpenOrCloseEvent _) => Close();

    private void OnPrices(InitializeSuccessEvent _) => ShowUpgrade();

    /// <summary>The upgrade is only mentioned here, and not before it has a price.</summary>
    private void ShowUpgrade()
    {
        PriceText.Object.SetActive(OrvaneIAPUtility.Instance.isSuccessInited && !PlayerDataManager.Instance.ReadingRewardIsAdvanced);
        if (DataEntityManager.Instance.GetStoreInfoData(ActivitiesManager.ReadingLicensePurchaseId) is { } row)
            StorePrice.Show(PriceText, row.ProductIdChannel, "READINGREWARD_BUY_UPGRADE");
    }

    private void Choose(int number)
    {
        if (UISubviewReadingReward.IsOver() || Most < 1)
            return;
        Count(number);
        NumText.TargetText!.SetQuietly($"{increaseNum}");
    }

    private void Count(int number)
    {
        if (Most < 1)
            return;
        increaseNum = Math.Clamp(number, 1, Most);
        costDiamond = RewardList.Skip(Level).Take(increaseNum).Sum(static row => row.Cost);
        CostText.Text = CountText.Of(costDiamond);
        Buy.IsGold = PlayerDataManager.Instance.Diamond >= costDiamond;
        CostText.Color = PlayerDataManager.Instance.Diamond < costDiamond ? CostOverColor : CostEnoughColor;
    }
}
