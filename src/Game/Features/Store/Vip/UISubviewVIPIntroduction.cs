using Quorvel.CoreUtil;
using Quorvel.Purchasing;
using Quorvel.UserData;

namespace Quorvel.UI;

public enum VIPCardType
{
    Month,
    Year,
}

/// <summary>What subscribers have, the way to become one, and for them the days that are left.</summary>
public sealed class UISubviewVIPIntroduction : UIOrvaneAnimView
{
    /// <summary>Of the sheet, below its last button or card, and behind its round corners.</summary>
    private const float FootHeight = 162, Overlap = 80;

    /// <summary>Shop ids.</summary>
    [Field] private string MonthPurchaseId = "VIPCard", YearPurchaseId = "YearVIPCard";

    [Field] private SceneObject HasBoughtArea = null!, NoBoughtArea = null!, ButtonArea = null!;

    /// <summary>The picture, down to the sheet with all the rest.</summary>
    [Field] private SceneObject Head = null!, Sheet = null!;

    /// <summary>Only the month's card is offered.</summary>
    [Field] private SceneObject? YearButton;

    /// <summary>By card type, as it looks when chosen and when not.</summary>
    [Field] private List<SceneObject> SelectButtons = [], UnselectButtons = [];

    [Field] private UITextLocalization CountDownText = null!;
    [Field] private List<UITextLocalization> MonthVipPrice = [];

    /// <summary>Tells what comes at once: that is only for those who never had a card.</summary>
    [Field] private UITextLocalization Gift = null!;

    /// <summary>The rows that say what one gets.</summary>
    [Field] private List<UIVIPRewardLine> RewardLines = [];

    private VIPCardType curVipCardType;

    /// <summary>What comes back when it closes.</summary>
    public bool IsShowTopBarInClose { get; private set; } = true;

    public bool IsShowLogoInClose { get; private set; } = true;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <param name="isOverPage">The page below has no top bar.</param>
    public static void OpenAsPopup(bool isOverPage = false)
    {
        if (WindowManager.Instance?.LoadPage<UISubviewVIPIntroduction>() is not { } view)
            return;
        view.ChangeIsShowTopBarInClose(!isOverPage);
        view.ChangeIsShowLogoInClose(!isOverPage);
        view.Open();
    }

    public void ChangeIsShowTopBarInClose(bool isShow) => IsShowTopBarInClose = isShow;

    public void ChangeIsShowLogoInClose(bool isShow) => IsShowLogoInClose = isShow;

    public override void Open()
    {
        if (PopType == PopType.Subview)
            base.Open();
        else
            OpenWith(WindowManager.Instance, overlap: true);
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public override void Show()
    {
        base.Show();
        RefreshView();
        RefreshLocalizedPrice();
    }

    public override void Close()
    {
        base.Close();
        if (IsShowTopBarInClose)
            TamberEventManager.Raise(new ShowStatusEvent());
        if (IsShowLogoInClose)
            TamberEventManager.Raise(new ActiveLogoEvent());
        TamberEventManager.Raise(new ShowTopBarEvent());
    }

    public void RefreshView()
    {
        var isSubscriber = Player.HasSubscriptionRights;
        var isOffered = !isSubscriber && !GameServerAddress.IsShared;
        Gift.text = Player.FirstSubscriptionTime == DateTime.UnixEpoch ? "VIP_LINE" : "VIP_LINE_AGAIN";
        ButtonArea.SetActive(isOffered);
        NoBoughtArea.SetActive(!isSubscriber);
        HasBoughtArea.SetActive(isSubscriber);
        var height = FootHeight - (isSubscriber || isOffered ? ButtonArea : NoBoughtArea).Box.OffsetMin.Y;
        Sheet.Box.OffsetMax = Sheet.Box.OffsetMax with { Y = height };
        Head.Box.OffsetMin = Head.Box.OffsetMin with { Y = height - Overlap };
        if (isSubscriber)
        {
            var days = (new DateTime(Player.ExpireSubscriptionTime, DateTimeKind.Utc) - TimeUtil.UtcNow).Days + 1;
            CountDownText.SetParam("Day", $"{Math.Max(0, days)}");
            CountDownText.text = "VIP_DURATION_TIP";
            return;
        }
        YearButton?.SetActive(false);
        OnMonthButtonClick();
    }

    public void RefreshLocalizedPrice()
    {
        if (DataEntityManager.Instance.GetStoreInfoData(MonthPurchaseId) is not { } row)
            return;
        var price = OrvaneIAPUtility.Instance.isSuccessInited ? OrvaneIAPUtility.Instance.GetLocalizedPrice(row).Text
            : GameServerAddress.IsShared ? DataEntityManager.Instance.TranslateText("PRICING_NONE")
            : new StoreCurrency("US").Write(row.PriceUSD / 100m);
        foreach (var label in MonthVipPrice)
            label.SetParam("PRICE", price, refresh: true);
        Gift.SetParam("COUNT", CountText.Of(row.ItemCountList.FirstOrDefault()), refresh: true);
    }

    public void OnMonthButtonClick() => Choose(VIPCardType.Month);

    public void OnYearButtonClick() => Choose(VIPCardType.Year);

    public void OnSubscribe()
    {
        if (Player.IsInSubscription)
            return;
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        var id = curVipCardType == VIPCardType.Year ? YearPurchaseId : MonthPurchaseId;
        Log.Info("[UISubviewVIPIntroduction] Purchased id: " + id);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(DataEntityManager.Instance.GetStoreInfoData(id), PayOrigin.Lobby_Other);
        TamberEventManager.Raise(new RefreshTaskViewEvent());
    }

    public void OnRestoreButton() => StartRoutine(OrvaneIAPUtility.Instance.IAPController.CrRestoreProcess());

    public void TryOpenServiceView() => LegalTexts.OpenTerms(isOverPage: true);

    public void TryOpenPrivacyPolicyView() => LegalTexts.OpenPolicy(isOverPage: true);

    protected override void OnStart()
    {
        TamberEventManager.Raise(new HideTopBarEvent());
        TamberEventManager.Raise(new DisactiveLogoEvent());
    }

    protected override void OnEnable()
    {
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private void Choose(VIPCardType type)
    {
        curVipCardType = type;
        for (var i = 0; i < SelectButtons.Count; i++)
        {
            SelectButtons[i].SetActive(i == (int)type);
            UnselectButtons[i].SetActive(i != (int)type);
        }
    }

    // The card lights up when the store's own page has gone.
    private void OnSubscription(PurchaseSubscriptionEvent _) => RecordTween(Tweens.Call(0.5f, RefreshView).IgnoreTimeScale());

    private void OnPrices(InitializeSuccessEvent _) => RefreshLocalizedPrice();
}

/// <summary>One thing that subscribers have.</summary>
public sealed class UIVIPRewardLine : Component
{
    [Field] public Image Icon = null!;
    [Field] public UITextLocalization LineText = null!;
    [Field] public UIRect RectT = null!;
}
