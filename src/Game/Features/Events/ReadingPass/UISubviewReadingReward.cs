using System.Numerics;
using Quorvel.UserData;
using Server.Models.Request;

namespace Quorvel.UI;

/// <summary>The reading pass: the season's levels with a gift for everybody and one for those who bought the upgrade.</summary>
public sealed class UISubviewReadingReward : UIOrvaneAnimView
{
    private const string PurchaseId = ActivitiesManager.ReadingLicensePurchaseId;

    [Field] private UITextLocalization UpgradeText = null!, PriceText = null!, LeftDayText = null!, CurLevelText = null!, ProgressText = null!;
    [Field] private Slider ProgressSlider = null!;

    /// <summary>The bar never looks quite empty.</summary>
    [Field] private float SliderMin = 0.1f;

    /// <summary>Glows at the tip of the bar.</summary>
    [Field] private SceneObject SliderFx = null!, SliderFillArea = null!;

    /// <summary>The first one is the template of the others.</summary>
    [Field] private List<UILevelRewardCell> LevelRewardList = [];

    [Field] private SceneObject RewardScroll = null!, RewardContent = null!;
    [Field] private Button ClaimButton = null!, UpgradeButton = null!, AllButton = null!;
    [Field] private UIAddButton AddButton = null!;

    /// <summary>Over the screen's cut-out.</summary>
    [Field] private SceneObject? BottomUnsafeArea;

    private List<EntityReadingReward.Data> RewardList = [];
    private EntityStoreInfo.Data? storeInfo;
    private Action? CallBackAction;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static int Level => Player.ReadingRewardLevel;

    private static int FreeClaimed => Player.ReadingRewardFreeLicenseRewards;

    private static int UpgradeClaimed => Player.ReadingRewardAdvancedLicenseRewards;

    /// <summary>Levels that the table has.</summary>
    private int Reached => Math.Min(Level, RewardList.Count);

    /// <summary>Over whatever is open.</summary>
    /// <param name="onClosed">When it has gone.</param>
    public static void OpenAsPopup(Action? onClosed = null)
    {
        if (WindowManager.Instance?.LoadPage<UISubviewReadingReward>() is not { } view)
        {
            onClosed?.Invoke();
            return;
        }
        view.RegisterCloseCallBack(onClosed);
        view.Open();
    }

    /// <summary>Outside of the season nothing of it can be had.</summary>
    internal static bool IsOver()
    {
        if (Player.IsInReadingRewardDuration())
            return false;
        Activities.CountDownEnd();
        Activities.ActivityFinsihTip();
        return true;
    }

    public void RegisterCloseCallBack(Action? action) => CallBackAction = action;

    public void SetBottomUnsafeArea() => BottomUnsafeArea?.SetAsLastSibling();

    public override void Show()
    {
        base.Show();
        Init();
        TamberEventManager.Raise(new HideTopBarEvent());
        TamberEventManager.Raise(new DisactiveLogoEvent());
    }

    public override void Resume()
    {
        base.Resume();
        TamberEventManager.Raise(new HideLogoEvent());
        TamberEventManager.Raise(new HideTopBarEvent());
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowStatusEvent());
        TamberEventManager.Raise(new ActiveLogoEvent());
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public override void PostClose()
    {
        base.PostClose();
        var callBack = CallBackAction;
        CallBackAction = null;
        callBack?.Invoke();
    }

    public void OnHelpButton()
    {
        if (!IsOver())
            Load<UIPopReadingRewardTip>()?.Open();
    }

    public void OnAddButton()
    {
        if (!IsOver())
            Load<UIPopReadingRewardIncreaseLevel>()?.Open();
    }

    public void OnBasicClaimButton()
    {
        if (IsOver() || IsNothingLeft(FreeClaimed >= Level))
            return;
        Activities.RequestClaimBasicReadingLicenseRewards(Money(isUpgrade: false), Packs(hasFree: true, hasUpgrade: false));
    }

    public void OnUpgradeClaimButton()
    {
        if (IsOver())
            return;
        if (!Player.ReadingRewardIsAdvanced)
            OpenPurchase();
        else if (!IsNothingLeft(UpgradeClaimed >= Level))
            Activities.RequestClaimUpgradeReadingLicenseRewards(Money(isUpgrade: true), Packs(hasFree: false, hasUpgrade: true));
    }

    public void OnAllButton()
    {
        if (IsOver() || IsNothingLeft(FreeClaimed >= Level && UpgradeClaimed >= Level))
            return;
        Activities.RequestClaimReadingLicenseRewards(Money(isUpgrade: false), Money(isUpgrade: true), Packs(hasFree: true, hasUpgrade: true));
    }

    internal static void OpenPurchase() => Load<UIPopReadingRewardPurchase>()?.Open();

    protected override void OnEnable()
    {
        this.Listen<RefreshSubviewReadingRewardEvent>(OnRefresh);
        this.Listen<ReadingRewardLicenseSuccessEvent>(OnBought);
        this.Listen<ReadingRewardOpenOrCloseEvent>(OnSeason);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private static T? Load<T>() where T : UIBaseAnimationView => WindowManager.Instance?.LoadPanel<T>(typeof(T).Name);

    private bool IsNothingLeft(bool isNothing)
    {
        if (!isNothing)
            return false;
        // Behind the last level no gift waits for who reads on. The levels of a new season may still be on their way.
        var (content, title) = RewardList.Count > 0 && Level >= RewardList.Count
            ? ("READINGREWARD_LASTREWARD_CONTENT", "READINGREWARD_LASTREWARD_TITLE")
            : ("READINGREWARD_NOREWARD_CONTENT", "READINGREWARD_NOREWARD_TITLE");
        UIPopCommonWarningMin.CreateView(content, title, "READINGREWARD_NOREWARD_BTN_TEXT", "", bSingleButton: true)?.Open();
        return true;
    }

    private void Init()
    {
        RewardList = DataEntityManager.Instance.LoadReadingRewards();
        storeInfo = DataEntityManager.Instance.GetStoreInfoData(PurchaseId);
        if (storeInfo is null)
        {
            LogUtil.Error(PurchaseId + " not have storeInfo!");
            return;
        }
        RefreshProgress();
        RefreshRewards();
        RefreshButtons();
        // The current level comes to the top.
        RecordTween(Tweens.Call(0.1f, () =>
            RewardContent.Box.AnchoredPosition = new Vector2(0, LevelRewardList[0].Object.Box.Height * Math.Max(0, Level - 1))));
        StopAllRoutines();
        StartRoutine(Countdown.Run(Player.GetaLeftReadingRewardTime, () => Activities.SetReadingRewardLeftDayString(LeftDayText, false), Activities.CountDownEnd));
    }

    private void RefreshProgress()
    {
        StorePrice.Show(UpgradeText, storeInfo!.ProductIdChannel, "READINGREWARD_UPGRADE_PURCHASE_BTN", isAbovePrice: true);
        StorePrice.Show(PriceText, storeInfo.ProductIdChannel, "READINGREWARD_ONLY");
        CurLevelText.SetParam("LEVEL", $"{Level}", refresh: true);
        var part = 0f;
        if (Level > 0 && !RewardList.Exists(static row => row.LevelID == Level))
            LogUtil.Error("[UISubviewReadingReward] {0} not have level {1} config!", Player.ReadingRewardConfigId, Level);
        else if (RewardList.Find(static row => row.LevelID == Level + 1) is { } next)
        {
            ProgressText.text = $"{Player.ReadingRewardExp}/{next.RequiredExp}";
            part = Player.ReadingRewardExp / (float)next.RequiredExp;
            AddButton.SetAdd();
        }
        else
        {
            // The table of a new season may still be on its way.
            var last = RewardList.LastOrDefault()?.RequiredExp ?? 0;
            ProgressText.text = $"{last}/{last}";
            part = 1;
            AddButton.SetMax();
        }
        ProgressSlider.Value = Math.Max(part, SliderMin);
        SliderFx.Box.AnchoredPosition = new Vector2(ProgressSlider.Value * SliderFillArea.Box.Width, 0);
    }

    private void RefreshRewards()
    {
        for (var i = 0; i < RewardList.Count; i++)
            CellList.At(LevelRewardList, i).Init(RewardList[i]);
        CellList.HideFrom(LevelRewardList, RewardList.Count);
        Layout.RebuildNow(RewardScroll);
    }

    private void RefreshButtons()
    {
        var isUpgraded = Player.ReadingRewardIsAdvanced;
        ClaimButton.Object.SetActive(!isUpgraded);
        UpgradeButton.Object.SetActive(!isUpgraded);
        AllButton.Object.SetActive(isUpgraded);
        ClaimButton.Get<GoldButton>()?.IsGold = FreeClaimed < Level;
        AllButton.Get<GoldButton>()?.IsGold = FreeClaimed < Level || UpgradeClaimed < Level;
    }

    /// <summary>What the gift of each claimed level is in money. Levels with a pack are listed, too.</summary>
    private Dictionary<int, RewardsTuple> Money(bool isUpgrade)
    {
        var money = new Dictionary<int, RewardsTuple>();
        for (var level = (isUpgrade ? UpgradeClaimed : FreeClaimed) + 1; level <= Reached; level++)
        {
            var row = RewardList[level - 1];
            var (item, count) = isUpgrade ? ((Item)row.UpgreadeItemList, row.UpgreadeItemCount) : ((Item)row.BasicItemList, row.BasicItemCount);
            var diamonds = item switch
            {
                Item.Diamond => count,
                Item.BonusPack => UserImageManager.Instance.PriceOfOwned(count),
                _ => 0,
            };
            money[level] = new RewardsTuple(diamonds, item == Item.Coin ? count : 0, item == Item.Ticket ? count : 0);
        }
        return money;
    }

    private List<ItemGroup> Packs(bool hasFree, bool hasUpgrade)
    {
        List<ItemGroup> packs = [];
        for (var level = 1; level <= Reached; level++)
        {
            var row = RewardList[level - 1];
            if (hasFree && level > FreeClaimed && IsNew(row.BasicItemList, row.BasicItemCount))
                packs.Add(new ItemGroup(Item.BonusPack, row.BasicItemCount));
            if (hasUpgrade && level > UpgradeClaimed && IsNew(row.UpgreadeItemList, row.UpgreadeItemCount))
                packs.Add(new ItemGroup(Item.BonusPack, row.UpgreadeItemCount));
        }
        return packs;

        static bool IsNew(int item, int count) => item == (int)Item.BonusPack && UserImageManager.Instance.HasNew(count);
    }

    private void OnRefresh(RefreshSubviewReadingRewardEvent _)
    {
        if (storeInfo is null)
            return;
        RefreshProgress();
        RefreshRewards();
        RefreshButtons();
    }

    private void OnBought(ReadingRewardLicenseSuccessEvent _) => OnRefresh(new());

    /// <summary>The next season may begin while the page is open.</summary>
    private void OnSeason(ReadingRewardOpenOrCloseEvent _)
    {
        if (Player.GetaLeftReadingRewardTime() > 0)
            Init();
    }

    private void OnPrices(InitializeSuccessEvent _) => OnRefresh(new());
}
