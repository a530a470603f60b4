using System.Numerics;
using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What the reader has to spend, while something on the story screen costs or brings some.</summary>
public sealed class UIStoryTopBar : Component
{
    /// <summary>Until a coin that still flies has arrived.</summary>
    private const float JigsawFlight = 1.3f;

    /// <summary>To see the balance that won diamonds have reached.</summary>
    private const float LookSeconds = 0.4f;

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

    private Tween? leaving;
    private bool isNeeded;

    /// <summary>Something has a price.</summary>
    private bool isPriced;

    /// <summary>The store is open and nothing lies over it: there, too, the reader sees what he has.</summary>
    private bool isInStore;

    private double awaitsUntil;

    /// <summary>Another coin may come while the last one's balance is on its way out: then it stays.</summary>
    private bool isInJigsawCoinAnim, needClose = true;

    /// <summary>The balance is in sight, and not on its way out.</summary>
    public bool ShowsDiamonds => diamondStatus.Object.ActiveSelf && leaving is not { IsActive: true };

    /// <summary>Won diamonds are on their way.</summary>
    public bool AwaitsDiamonds => Time.Now < awaitsUntil;

    protected override void OnCreate()
    {
        diamondStatus.Object.SetActive(false);
        jigsawCoinStatus.Object.SetActive(false);
    }

    protected override void OnStart()
    {
        UITopBarPostion.Convert(Object);
        ActivitiesManager.Instance.storyJigsawCoinTransform = JigsawPuzzleCoinTransform;
    }

    protected override void OnEnable()
    {
        this.Listen<ShowDiamondStatusEvent>(OnShowDiamondStatus);
        this.Listen<HideDiamondStatusEvent>(OnHideDiamondStatus);
        this.Listen<ShowJigsawCoinStatusEvent>(OnShowJigsawCoinStatus);
        this.Listen<HideJigsawCoinStatusEvent>(OnHideJigsawCoinStatus);
        this.Listen<ChangeTopBarStateEvent>(OnChangeTopBarState);
        this.Listen<ChangeStoreStateEvent>(OnChangeStoreState);
        this.Listen<UpdateStatusCount>(OnUpdateStatusCount);
        this.Listen<AwaitRewardEvent>(OnAwaitReward);
    }

    /// <summary>A telephone may still be on its way out when something has a price.</summary>
    protected override void OnUpdate()
    {
        if (isNeeded)
            FindPlace();
    }

    private void OnShowDiamondStatus(ShowDiamondStatusEvent _)
    {
        isPriced = true;
        ShowDiamonds();
    }

    private void ShowDiamonds()
    {
        isNeeded = true;
        FindPlace();
        // The next choice may come while the balance of the last one leaves.
        leaving?.Kill();
        ShowCount();
        if (diamondStatus.Object.ActiveSelf && diamondStatus.CurrentState == "out")
            diamondStatus.Play("in");
        diamondStatus.Object.SetActive(true);
        Object.SetAsLastSibling();
    }

    private void OnHideDiamondStatus(HideDiamondStatusEvent change)
    {
        isPriced = false;
        HideDiamonds(change._isDelay ? diamondStatusOutDelayTime : 0);
    }

    private void HideDiamonds(float delay)
    {
        isNeeded = false;
        if (!ShowsDiamonds)
            return;
        leaving = new Sequence().For(Object).AppendInterval(delay)
            .AppendCallback(() => diamondStatus.Play("out")).AppendInterval(diamondStatusOutTime)
            .AppendCallback(() => diamondStatus.Object.SetActive(false));
    }

    /// <summary>Won diamonds find their balance, which stays afterwards only beside a price.</summary>
    private void OnAwaitReward(AwaitRewardEvent e)
    {
        if (e.Type != Item.Diamond)
            return;
        awaitsUntil = Time.Now + e.Seconds + LookSeconds;
        if (ShowsDiamonds)
            return;
        ShowDiamonds();
        Layout.RebuildNow(diamondStatus.Object);
        Tweens.Call(e.Seconds, () =>
        {
            if (!isPriced)
                HideDiamonds(diamondStatusOutDelayTime);
        }).OwnedBy(this);
    }

    private void OnShowJigsawCoinStatus(ShowJigsawCoinStatusEvent _)
    {
        isNeeded = true;
        FindPlace();
        if (isInJigsawCoinAnim)
            needClose = false;
        if (jigsawCoinStatus.Object.ActiveSelf)
            return;
        jigsawCoinStatus.Object.SetActive(true);
        Object.SetAsLastSibling();
    }

    private void OnHideJigsawCoinStatus(HideJigsawCoinStatusEvent change)
    {
        isNeeded = false;
        isInJigsawCoinAnim = true;
        Tweens.Call(JigsawFlight, () =>
        {
            isInJigsawCoinAnim = false;
            if (!jigsawCoinStatus.Object.ActiveSelf)
                return;
            var stays = !needClose;
            needClose = true;
            new Sequence().For(Object).AppendInterval(change._isDelay ? jigsawCoinStatusOutDelayTime : 0)
                .AppendCallback(() => jigsawCoinStatus.Play("out")).AppendInterval(jigsawCoinStatusOutTime)
                .AppendCallback(() =>
                {
                    jigsawCoinStatus.Object.SetActive(stays);
                    if (stays)
                        jigsawCoinStatus.Play("in");
                });
        }).IgnoreTimeScale().OwnedBy(this);
    }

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
        GoToStore(WindowManager.Instance?.Popup?.Get<UIPopStore>() is not null);
    }

    private void OnChangeStoreState(ChangeStoreStateEvent e)
    {
        if (!e.IsOpeningStore)
            GoToStore(false);
    }

    private void GoToStore(bool isIn)
    {
        isInStore = isIn;
        UITopBar.Lift(Object, isIn);
        FindPlace();
    }

    private void FindPlace()
    {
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
