using Quorvel.Scene;

namespace Quorvel.UI;

public sealed class SpriteList
{
    [Field] public string Name = "";
    [Field] public Sprite? Sprite;
}

/// <summary>
/// Sells diamonds and tickets, each on a page of its own, below the offers that have a view to themselves. <see cref="UpdateStoreViewEvent"/>
/// chooses the page.
/// </summary>
public sealed class UIPopStore : UIOrvaneAnimView
{
    private const int SpecialPosition = 2, TicketPosition = 4, DiamondPosition = 5;

    private const string CLOSE_IN_ANIM_NAME = "closeIn", CLOSE_OUT_ANIM_NAME = "closeOut";

    // Seconds.
    private const float ScrollBack = 0.2f, UntilGroupsChange = 0.1f;

    /// <summary>By the game's own product name.</summary>
    [Field] private List<SpriteList> Icons = [];

    [Field] private ScrollView Scroll = null!;
    [Field] private SceneObject ScrollContent = null!;

    /// <summary>Moves the close button.</summary>
    [Field] private Animator Anim = null!;

    [Field] private UIStorePackageGroup SpecialPackageGroup = null!;
    [Field] private UIStoreNormalGroup TicketGroup = null!, DiamondGroup = null!;
    [Field] private SceneObject TicketTab = null!, DiamondTab = null!;

    /// <summary>The lobby answers a tap on it.</summary>
    [Field] private SceneObject VipAd = null!;

    /// <summary>Seconds between two rows, before the first one when the store opens or turns, and until the carousel's dots are back.</summary>
    [Field] private float AnimInterval = 0.06f, FirstInAnimDelay = 0.2f, SwitchAnimDelay = 0.05f, CarouselIndicatorGroupInDelay = 0.3f;

    private Item page;
    private bool Overlap = true, isFirstIn = true;

    public static void OpenAt(Item page)
    {
        WindowManager.Instance?.LoadPanel<UIPopStore>(nameof(UIPopStore))?.Open();
        TamberEventManager.Raise(new UpdateStoreViewEvent(page));
    }

    /// <summary>For the next time that it opens.</summary>
    public void SetOverlap(bool overlap) => Overlap = overlap;

    public override void Open()
    {
        OpenWith(Manager, Overlap);
        (Overlap, isFirstIn) = (true, true);
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public override void Resume()
    {
        base.Resume();
        // Above a story's page nobody else brings them back.
        TamberEventManager.Raise(new ShowStatusEvent());
    }

    public override void Close()
    {
        // First: a page below that has its way back there takes the logo away again.
        TamberEventManager.Raise(new ShowLogoEvent());
        base.Close();
        TamberEventManager.Raise(new RefreshTaskViewEvent());
        TamberEventManager.Raise(new ChangeStoreStateEvent(false));
        TamberEventManager.Raise(new RefreshStoryLauncherViewEvent());
        TamberEventManager.Raise(new ActiveLogoEvent());
    }

    public void ShowDiamonds() => SwitchTo(Item.Diamond);

    public void ShowTickets() => SwitchTo(Item.Ticket);

    /// <param name="productId">The game's own name.</param>
    public static void OnPackage(string productId)
    {
        var row = DataEntityManager.Instance.GetStoreInfoData(productId);
        if (row?.Position == SpecialPosition)
        {
            UIStorePackageGroup.OnSpecialPackage(productId);
            return;
        }
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        Log.Info("[UIPopStore] Purchased id: " + productId);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(row,
            BaseOrvaneScene.CurrentSceneType == ESceneType.Story ? PayOrigin.Story_Store : PayOrigin.Lobby_Store);
    }

    public void OnVIPAd() => TamberEventManager.Raise(new OpenVIPIntroductionEvent());

    public void Clear()
    {
        SpecialPackageGroup.Clear();
        TicketGroup.Clear();
        DiamondGroup.Clear();
    }

    /// <summary>Fills all groups, and lets the rows of another page come in.</summary>
    public void RefreshStore(Item shown)
    {
        foreach (var row in DataEntityManager.Instance.GetStoreInfoList().Values.Where(static row => row.Enabled))
            switch (row.Position)
            {
                case DiamondPosition:
                    DiamondGroup.SetPackage(row, IconOf(row));
                    break;
                case TicketPosition:
                    TicketGroup.SetPackage(row, IconOf(row));
                    break;
                case SpecialPosition:
                    SpecialPackageGroup.SetPackage(row);
                    break;
            }
        SpecialPackageGroup.SetCount();
        DiamondTab.SetActive(shown == Item.Diamond);
        TicketTab.SetActive(shown == Item.Ticket);
        if (shown != page)
            ComeIn(shown);
        RecordTween(Tweens.Call(UntilGroupsChange, () =>
        {
            if (page is Item.Diamond or Item.Ticket)
            {
                DiamondGroup.Object.SetActive(page == Item.Diamond);
                TicketGroup.Object.SetActive(page == Item.Ticket);
            }
            Layout.RebuildNow(ScrollContent);
        }));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        TamberEventManager.AddListener<UpdateStoreViewEvent>(OnUpdate);
        TamberEventManager.AddListener<RefreshStoreViewEvent>(OnRefresh);
        TamberEventManager.AddListener<InitializeSuccessEvent>(OnPrices);
        TamberEventManager.AddListener<ShowCloseBtnEvent>(OnShowClose);
        TamberEventManager.AddListener<HideCloseBtnEvent>(OnHideClose);
    }

    protected override void OnStart()
    {
        VipAd.SetActive(BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby);
        TamberEventManager.Raise(new HideLogoEvent());
        TamberEventManager.Raise(new ShowStatusEvent());
        TamberEventManager.Raise(new ChangeStoreStateEvent(true));
        // Whoever opens the store names a page; there is something to see in any case.
        if (page == 0)
            ShowDiamonds();
    }

    protected override void OnDestroy()
    {
        TamberEventManager.RemoveListener<UpdateStoreViewEvent>(OnUpdate);
        TamberEventManager.RemoveListener<RefreshStoreViewEvent>(OnRefresh);
        TamberEventManager.RemoveListener<InitializeSuccessEvent>(OnPrices);
        TamberEventManager.RemoveListener<ShowCloseBtnEvent>(OnShowClose);
        TamberEventManager.RemoveListener<HideCloseBtnEvent>(OnHideClose);
        base.OnDestroy();
    }

    private Sprite? IconOf(EntityStoreInfo.Data row) => Icons.Find(icon => icon.Name == row.ProductId)?.Sprite;

    private void ComeIn(Item shown)
    {
        var delay = isFirstIn ? FirstInAnimDelay : SwitchAnimDelay;
        SpecialPackageGroup.HideCarouselIndicatorGroup();
        RecordTween(Tweens.Call(CarouselIndicatorGroupInDelay, SpecialPackageGroup.ShowCarouselIndicatorGroup));
        SpecialPackageGroup.ShowGroupOut();
        TicketGroup.ShowGroupOut();
        DiamondGroup.ShowGroupOut();
        page = shown;
        RecordTween(SpecialPackageGroup.ShowGroupIn(delay));
        if (shown is Item.Diamond or Item.Ticket)
            RecordTween((shown == Item.Diamond ? DiamondGroup : TicketGroup).ShowGroupIn(AnimInterval, delay + AnimInterval));
        Layout.RebuildNow(ScrollContent);
        isFirstIn = false;
    }

    private void SwitchTo(Item shown)
    {
        if (shown == page)
            return;
        var top = ScrollContent.Box.AnchoredPosition with { Y = 0 };
        Scroll.Stop();
        if (page == 0 || ScrollContent.Box.AnchoredPosition.Y <= 0.1f)
        {
            ScrollContent.Box.AnchoredPosition = top;
            Turn();
        }
        else
            RecordTween(Tween.Vector(() => ScrollContent.Box.AnchoredPosition, value => ScrollContent.Box.AnchoredPosition = value, top, ScrollBack).OnComplete(Turn));

        void Turn()
        {
            Clear();
            RefreshStore(shown);
        }
    }

    private void OnUpdate(UpdateStoreViewEvent change) => SwitchTo(change.PageItem);

    private void OnRefresh(RefreshStoreViewEvent _)
    {
        Clear();
        RefreshStore(page);
    }

    private void OnPrices(InitializeSuccessEvent _)
    {
        TicketGroup.RefreshLocalizedPrice();
        DiamondGroup.RefreshLocalizedPrice();
    }

    private void OnShowClose(ShowCloseBtnEvent _) => Anim.Play(CLOSE_IN_ANIM_NAME);

    private void OnHideClose(HideCloseBtnEvent _) => Anim.Play(CLOSE_OUT_ANIM_NAME);
}
