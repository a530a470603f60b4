using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Sells a day pass for one story, and counts down the one that runs.</summary>
public sealed class UIPopDayPassCard : UIOrvaneAnimView
{
    private const float SecondsBetweenLooks = 0.5f;

    [Field] private string PurchaseId = DayPassManager.DayPassPurchaseId;
    [Field] private UITextLocalization storyTxt = null!, ButtonText = null!;
    [Field] private SceneObject PurchaseButton = null!, CountDownPart = null!, DescRect = null!;
    [Field] private Label TimeText = null!;

    private EntityStoreInfo.Data? storeInfo;

    public string StoryCode { get; set; } = "";

    public static void OpenFor(string storyCode)
    {
        if (WindowManager.Instance?.LoadPanel<UIPopDayPassCard>(nameof(UIPopDayPassCard)) is not { } view)
            return;
        view.Init(storyCode);
        view.Open();
    }

    public void Init(string storyCode) => StoryCode = storyCode;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        storyTxt.SetParam("StoryName", "FULLNAME_" + StoryCode, UITextLocalization.EParamKeyType.NonStory, refresh: true);
        Refresh();
        Layout.RebuildNow(DescRect);
    }

    public void OnPurchase()
    {
        DayPassManager.Instance.BuyDayPass(StoryCode, PayOrigin.Lobby_Other);
        Close();
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshDayPassPopEvent>(OnRefresh);
        this.Listen<InitializeSuccessEvent>(OnPrices);
    }

    private void Refresh()
    {
        storeInfo = DataEntityManager.Instance.GetStoreInfoData(PurchaseId);
        if (storeInfo is null)
        {
            LogUtil.Error(PurchaseId + " not have storeInfo!");
            return;
        }
        var isRunning = PlayerDataManager.Instance.IsInDayPass(StoryCode);
        CountDownPart.SetActive(isRunning);
        PurchaseButton.SetActive(!isRunning);
        StopAllRoutines();
        if (isRunning)
            StartRoutine(Countdown.Run(() => PlayerDataManager.Instance.GetFinishTime(StoryCode), ShowTime, Refresh, SecondsBetweenLooks));
        else
            RefreshPrice();
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    private void RefreshPrice()
    {
        if (storeInfo is not null)
            StorePrice.Show(ButtonText, storeInfo.ProductIdChannel, "DAYPASSCARD_BTN");
    }

    private void ShowTime() => TimeText.Text = ActivitiesManager.Clock(PlayerDataManager.Instance.GetFinishTime(StoryCode)).Replace(":", " : ");

    private void OnRefresh(RefreshDayPassPopEvent _) => Refresh();

    private void OnPrices(InitializeSuccessEvent _) => RefreshPrice();
}
