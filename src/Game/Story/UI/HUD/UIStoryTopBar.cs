using System.Numerics;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What the reader has to spend, while something on the story screen costs or brings some.</summary>
public sealed class UIStoryTopBar : Component
{
    /// <summary>Seconds that a coin flies, which the reader may have won with the answer.</summary>
    private const float JigsawFlight = 1.3f;

    [Field] private Animator diamondStatus = null!, jigsawCoinStatus = null!;

    /// <summary>Where won jigsaw coins fly to.</summary>
    [Field] private SceneObject JigsawPuzzleCoinTransform = null!;

    /// <summary>Where won diamonds fly to.</summary>
    [Field] public SceneObject DiamondPlace = null!;

    [Field] private Label diamondCount = null!;

    /// <summary>Seconds of the way out, and before it when the reader should see what is left.</summary>
    [Field] private float diamondStatusOutTime = 0.25f, diamondStatusOutDelayTime = 1;

    [Field] private float jigsawCoinStatusOutTime = 0.25f, jigsawCoinStatusOutDelayTime = 1;

    /// <summary>From the side of the screen to the strip above telephones and pages, whose text would lie below the balances.</summary>
    [Field] private Vector2 diamondsToStrip, jigsawCoinsToStrip;

    /// <summary>Further on, where the buttons of auto-play have the strip's end.</summary>
    [Field] private Vector2 besideAutoPlay;

    /// <summary>How far they have moved from the side of the screen.</summary>
    private Vector2 diamondsMoved, jigsawCoinsMoved;

    /// <summary>Something to choose has a price.</summary>
    private bool isPriced;

    /// <summary>Also with a window above it.</summary>
    private bool isStoreOpen;

    private Tween? awaiting, diamondsLeaving, jigsawCoinsLeaving;

    /// <summary>The balance is in sight, and not on its way out.</summary>
    public bool ShowsDiamonds => IsStaying(diamondStatus, diamondsLeaving);

    /// <summary>Won ones are on their way, or the reader sees what he has now.</summary>
    public bool AwaitsDiamonds => awaiting is { IsActive: true };

    /// <summary>It stays for sale while the reader answers below it.</summary>
    private static bool IsPictureForSale => Scenes.FindAll<UIPhoneScreen>().Exists(static telephone => telephone.PaymentPoint > 0);

    /// <summary>Nothing lies over the store: there, too, the reader sees what he has.</summary>
    private static bool IsInStore => WindowManager.Instance?.Popup?.Get<UIPopStore>() is not null;

    protected override void OnCreate()
    {
        diamondStatus.Object.SetActive(false);
        jigsawCoinStatus.Object.SetActive(false);
    }

    protected override void OnStart()
    {
        UITopBarPostion.Convert(Object);
        ActivitiesManager.Instance.storyJigsawCoinTransform = JigsawPuzzleCoinTransform;
        ShowCount();
    }

    protected override void OnEnable()
    {
        this.Listen<ShowDiamondStatusEvent>(OnShowDiamondStatus);
        this.Listen<HideDiamondStatusEvent>(OnHideDiamondStatus);
        this.Listen<PicturesForSaleEvent>(OnPicturesForSale);
        this.Listen<ShowJigsawCoinStatusEvent>(OnShowJigsawCoinStatus);
        this.Listen<HideJigsawCoinStatusEvent>(OnHideJigsawCoinStatus);
        this.Listen<ChangeTopBarStateEvent>(OnChangeTopBarState);
        this.Listen<ChangeStoreStateEvent>(OnChangeStoreState);
        this.Listen<ClearAllViewEvent>(OnWindowsClosed);
        this.Listen<UpdateStatusCount>(OnUpdateStatusCount);
        this.Listen<AwaitRewardEvent>(OnAwaitReward);
    }

    /// <summary>A telephone may still be on its way out when something has a price.</summary>
    protected override void OnUpdate()
    {
        if (ShowsDiamonds || IsStaying(jigsawCoinStatus, jigsawCoinsLeaving))
            FindPlace();
    }

    private static bool IsStaying(Animator balance, Tween? leaving) => balance.Object.ActiveSelf && leaving is not { IsActive: true };

    private void OnShowDiamondStatus(ShowDiamondStatusEvent _)
    {
        isPriced = true;
        ShowDiamonds();
    }

    private void OnHideDiamondStatus(HideDiamondStatusEvent change)
    {
        isPriced = false;
        HideDiamonds(change._isDelay ? diamondStatusOutDelayTime : 0);
    }

    private void OnPicturesForSale(PicturesForSaleEvent _)
    {
        if (IsPictureForSale)
            ShowDiamonds();
        else
            HideDiamonds(0);
    }

    /// <summary>Won diamonds find their balance, which stays afterwards only beside a price. It has the old count until they arrive.</summary>
    private void OnAwaitReward(AwaitRewardEvent e)
    {
        if (e.Type != Item.Diamond)
            return;
        awaiting?.Kill();
        awaiting = Tweens.Call(e.Seconds + diamondStatusOutDelayTime, () =>
        {
            awaiting = null;
            HideDiamonds(0);
        }).OwnedBy(this);
        Show(diamondStatus, diamondsLeaving);
        // They fly to where it stands now.
        Layout.RebuildNow(diamondStatus.Object);
    }

    private void ShowDiamonds()
    {
        ShowCount();
        Show(diamondStatus, diamondsLeaving);
    }

    /// <summary>Unless something else needs them.</summary>
    private void HideDiamonds(float delay)
    {
        if (ShowsDiamonds && !isPriced && !isStoreOpen && !AwaitsDiamonds && !IsPictureForSale)
            diamondsLeaving = Hide(diamondStatus, delay, diamondStatusOutTime);
    }

    private void OnShowJigsawCoinStatus(ShowJigsawCoinStatusEvent _) => Show(jigsawCoinStatus, jigsawCoinsLeaving);

    private void OnHideJigsawCoinStatus(HideJigsawCoinStatusEvent change)
    {
        if (IsStaying(jigsawCoinStatus, jigsawCoinsLeaving))
            jigsawCoinsLeaving = Hide(jigsawCoinStatus, JigsawFlight + (change._isDelay ? jigsawCoinStatusOutDelayTime : 0), jigsawCoinStatusOutTime);
    }

    /// <param name="leaving">The next choice may come while the balance of the last one leaves.</param>
    private void Show(Animator balance, Tween? leaving)
    {
        leaving?.Kill();
        FindPlace();
        if (balance.Object.ActiveSelf && balance.CurrentState == "out")
            balance.Play("in");
        balance.Object.SetActive(true);
        Object.SetAsLastSibling();
    }

    private Tween Hide(Animator balance, float delay, float outTime) => new Sequence().For(Object).AppendInterval(delay)
        .AppendCallback(() => balance.Play("out")).AppendInterval(outTime)
        .AppendCallback(() => balance.Object.SetActive(false));

    // The price of an option is paid while the balance is already on its way out.
    private void OnUpdateStatusCount(UpdateStatusCount e)
    {
        if (e.Type == Item.Diamond)
            ShowCount();
    }

    private void OnChangeTopBarState(ChangeTopBarStateEvent e)
    {
        if (e.State == TopBarState.Top)
            Object.SetAsLastSibling();
        else
            Object.SiblingIndex = Math.Max(0, Object.SiblingIndex - 1);
        FindLayer();
    }

    private void OnChangeStoreState(ChangeStoreStateEvent e)
    {
        isStoreOpen = e.IsOpeningStore;
        if (!isStoreOpen)
            HideDiamonds(0);
        else if (!ShowsDiamonds)
            ShowDiamonds();
        // The last window is closed without a change of the bar.
        FindLayer();
    }

    // Things to choose from fill the story's screen: behind it nobody would see what he has.
    private void OnWindowsClosed(ClearAllViewEvent _) => Object.SetAsLastSibling();

    private void FindLayer()
    {
        UITopBar.Lift(Object, IsInStore);
        FindPlace();
    }

    private void FindPlace()
    {
        var isInStore = IsInStore;
        var (diamonds, jigsawCoins) = isInStore || UIStoryScene.IsCovered ? (diamondsToStrip, jigsawCoinsToStrip) : default;
        if (!isInStore && UIStoryScene.IsCovered && StoryDisplayManager.Instance.UIManager is { ShowsAutoPlay: true })
            (diamonds, jigsawCoins) = (diamonds + besideAutoPlay, jigsawCoins + besideAutoPlay);
        if ((diamonds, jigsawCoins) == (diamondsMoved, jigsawCoinsMoved))
            return;
        diamondStatus.Object.Box.AnchoredPosition += diamonds - diamondsMoved;
        jigsawCoinStatus.Object.Box.AnchoredPosition += jigsawCoins - jigsawCoinsMoved;
        JigsawPuzzleCoinTransform.Box.AnchoredPosition += jigsawCoins - jigsawCoinsMoved;
        (diamondsMoved, jigsawCoinsMoved) = (diamonds, jigsawCoins);
    }

    private void ShowCount() => diamondCount.Text = CountText.Of(PlayerDataManager.Instance.Diamond);
}
