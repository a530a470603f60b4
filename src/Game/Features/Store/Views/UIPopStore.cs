using Quorvel.Config;
using Quorvel.Scene;

namespace Quorvel.UI;

public sealed class SpriteList
{
    [Field] public string Name = "";
    [Field] public Sprite? Sprite;
}

/// <summary>Sells diamonds and tickets, each on a page of its own. <see cref="UpdateStoreViewEvent"/> chooses the page.</summary>
public sealed class UIPopStore : UIOrvaneAnimView
{
    private const int TicketPosition = 4;
    private const int DiamondPosition = 5;

    /// <summary>By the game's own product name.</summary>
    [Field] private List<SpriteList> Icons = [];

    [Field] private SceneObject ScrollContent = null!;
    [Field] private UIStoreNormalGroup TicketGroup = null!, DiamondGroup = null!;
    [Field] private SceneObject TicketTab = null!, DiamondTab = null!;

    private Item page;

    public static void OpenAt(Item page)
    {
        WindowManager.Instance?.LoadPanel<UIPopStore>(nameof(UIPopStore))?.Open();
        TamberEventManager.Raise(new UpdateStoreViewEvent(page));
    }

    public override void Open()
    {
        OpenWith(Manager, overlap: true);
        OrvaneIAPUtility.Instance.RetryInitPurchase();
    }

    public override void Close()
    {
        base.Close();
        TamberEventManager.Raise(new ShowLogoEvent());
        TamberEventManager.Raise(new RefreshTaskViewEvent());
        TamberEventManager.Raise(new ChangeStoreStateEvent(false));
        TamberEventManager.Raise(new RefreshStoryLauncherViewEvent());
        TamberEventManager.Raise(new ActiveLogoEvent());
    }

    public void ShowDiamonds() => RefreshStore(Item.Diamond);

    public void ShowTickets() => RefreshStore(Item.Ticket);

    protected override void OnCreate()
    {
        base.OnCreate();
        TamberEventManager.AddListener<UpdateStoreViewEvent>(OnUpdate);
        TamberEventManager.AddListener<RefreshStoreViewEvent>(OnRefresh);
        TamberEventManager.AddListener<InitializeSuccessEvent>(OnPrices);
    }

    protected override void OnStart()
    {
        TamberEventManager.Raise(new HideLogoEvent());
        TamberEventManager.Raise(new ShowStatusEvent());
        TamberEventManager.Raise(new ChangeStoreStateEvent(true));
        // Whoever opens it names a page; there is something to see in any case.
        if (page == 0)
            ShowDiamonds();
    }

    protected override void OnDestroy()
    {
        TamberEventManager.RemoveListener<UpdateStoreViewEvent>(OnUpdate);
        TamberEventManager.RemoveListener<RefreshStoreViewEvent>(OnRefresh);
        TamberEventManager.RemoveListener<InitializeSuccessEvent>(OnPrices);
        base.OnDestroy();
    }

    private static void OnPackage(EntityStoreInfo.Data row)
    {
        TamberEventManager.Raise(FullScreenLock.LockEventForIAP);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(row, BaseOrvaneScene.CurrentSceneType == ESceneType.Story ? PayOrigin.Story_Store : PayOrigin.Lobby_Store);
    }

    private void OnUpdate(UpdateStoreViewEvent change)
    {
        if (change.PageItem != page)
            RefreshStore(change.PageItem);
    }

    private void OnRefresh(RefreshStoreViewEvent _) => RefreshStore(page);

    private void OnPrices(InitializeSuccessEvent _) => RefreshStore(page);

    private void RefreshStore(Item shown)
    {
        var next = shown is Item.Ticket ? Item.Ticket : Item.Diamond;
        if (next != page)
            ScrollContent.Box.AnchoredPosition = ScrollContent.Box.AnchoredPosition with { Y = 0 };
        page = next;
        Fill(DiamondGroup, DiamondPosition);
        Fill(TicketGroup, TicketPosition);
        DiamondGroup.Object.SetActive(page == Item.Diamond);
        TicketGroup.Object.SetActive(page == Item.Ticket);
        DiamondTab.SetActive(page == Item.Diamond);
        TicketTab.SetActive(page == Item.Ticket);
    }

    private void Fill(UIStoreNormalGroup group, int position)
    {
        group.Clear();
        foreach (var row in DataEntityManager.Instance.GetStoreInfoList().Values)
            if (row.Enabled && row.Position == position)
                group.SetPackage(row, Icons.Find(icon => icon.Name == row.ProductId)?.Sprite, OnPackage);
    }
}
