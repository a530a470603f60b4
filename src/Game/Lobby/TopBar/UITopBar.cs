namespace Quorvel.UI;

/// <summary>The logo and the player's balances, above the lobby and most popups. Everybody moves it by events.</summary>
public sealed class UITopBar : Component
{
    private const string IsIn = "IsIn";

    /// <summary>Between popups and the lock of the screen.</summary>
    private const int OrderAbovePopups = 60;

    /// <summary>To read a new balance.</summary>
    private const float ReadingSeconds = 0.8f;

    [Field] private Animator logoAnim = null!;
    [Field] private List<UIStatusItem> statusItems = [];

    /// <summary>Something won is on its way to these.</summary>
    private readonly Dictionary<UIStatusItem, Tween> awaiting = [];

    /// <summary>What the views want.</summary>
    private bool isAbovePopups = true, hasBalances = true;

    /// <summary>While a story's page is open it has the top of the screen to itself.</summary>
    public static bool IsInStoryLauncher { get; set; }

    static UITopBar() => SimpleSingletons.Add(static () => IsInStoryLauncher = false);

    public void ShowstatusBarAnim(bool isIn)
    {
        hasBalances = isIn;
        Refresh();
    }

    protected override void OnCreate() => logoAnim.SetBool(IsIn, true);

    protected override void OnStart()
    {
        UITopBarPostion.Convert(Object);
        IsInStoryLauncher = false;
    }

    protected override void OnEnable()
    {
        this.Listen<ShowTopBarEvent>(OnShowTopBar);
        this.Listen<HideTopBarEvent>(OnHideTopBar);
        this.Listen<ShowLogoEvent>(OnShowLogo);
        this.Listen<HideLogoEvent>(OnHideLogo);
        this.Listen<ShowStatusEvent>(OnShowStatus);
        this.Listen<HideStatusEvent>(OnHideStatus);
        this.Listen<ActiveStateTypeEvent>(OnActiveStateType);
        this.Listen<DisactiveStateTypeEvent>(OnDisactiveStateType);
        this.Listen<ActiveLogoEvent>(OnActiveLogo);
        this.Listen<DisactiveLogoEvent>(OnDisactiveLogo);
        this.Listen<ChangeTopBarStateEvent>(OnChangeTopBarState);
        this.Listen<AwaitRewardEvent>(OnAwaitReward);
    }

    private void OnShowTopBar(ShowTopBarEvent _)
    {
        if (!IsInStoryLauncher)
            Slide(isIn: true);
    }

    private void OnHideTopBar(HideTopBarEvent _) => Slide(isIn: false);

    private void OnShowLogo(ShowLogoEvent _) => logoAnim.SetBool(IsIn, true);

    private void OnHideLogo(HideLogoEvent _) => logoAnim.SetBool(IsIn, false);

    private void OnShowStatus(ShowStatusEvent _) => ShowstatusBarAnim(true);

    private void OnHideStatus(HideStatusEvent _) => ShowstatusBarAnim(false);

    private void OnActiveStateType(ActiveStateTypeEvent e) => ActivateItems(e.Type, true);

    private void OnDisactiveStateType(DisactiveStateTypeEvent e) => ActivateItems(e.Type, false);

    private void OnActiveLogo(ActiveLogoEvent _)
    {
        if (!IsInStoryLauncher)
            logoAnim.Object.SetActive(true);
    }

    private void OnDisactiveLogo(DisactiveLogoEvent _) => logoAnim.Object.SetActive(false);

    private void OnChangeTopBarState(ChangeTopBarStateEvent e)
    {
        if (e.State == TopBarState.Top)
            Object.SetAsLastSibling();
        else
            Object.SiblingIndex = Math.Max(0, Object.SiblingIndex - 1);
        isAbovePopups = e.State == TopBarState.Top;
        Lift(Object, isAbovePopups);
        Refresh();
    }

    private void OnAwaitReward(AwaitRewardEvent e)
    {
        if (UIStatusItem.CounterOf(e.Type) is not { } item || !statusItems.Contains(item))
            return;
        awaiting.GetValueOrDefault(item)?.Kill();
        awaiting[item] = Tweens.Call(e.Seconds + ReadingSeconds, () =>
        {
            awaiting.Remove(item);
            Refresh();
        }).OwnedBy(this);
        Refresh();
    }

    private void Refresh()
    {
        foreach (var item in statusItems)
        {
            // A story's page has room only for the tickets that it costs.
            var isAwaiting = awaiting.ContainsKey(item) && (!IsInStoryLauncher || item.ItemType == Item.Ticket);
            item.PlayAnim(IsIn, hasBalances || isAwaiting);
            Lift(item.Object, isAwaiting);
            // Where the view doesn't want it, it may lie on a button.
            item.Object.GetOrAdd<CanvasGroup>().BlocksPointer = !isAwaiting || (isAbovePopups && hasBalances);
        }
    }

    /// <summary>Popups have a canvas of their own above that of the balances.</summary>
    internal static void Lift(SceneObject balances, bool isAbovePopups)
    {
        if (!isAbovePopups)
        {
            balances.Get<Canvas>()?.Destroy();
            return;
        }
        var canvas = balances.GetOrAdd<Canvas>();
        canvas.OverrideSorting = true;
        canvas.Order = OrderAbovePopups;
    }

    private void Slide(bool isIn)
    {
        logoAnim.SetBool(IsIn, isIn);
        ShowstatusBarAnim(isIn);
    }

    private void ActivateItems(Item type, bool isActive)
    {
        foreach (var item in statusItems)
            if (item.ItemType == type)
                item.Object.SetActive(isActive);
    }
}
