namespace Quorvel.UI;

/// <summary>The lobby's pages in a row. Changing the page moves the row.</summary>
public sealed class UIMainContentView : Component
{
    /// <summary>The parents of the pages, in page order.</summary>
    [Field] private SceneObject discoverScroll = null!, categoryScroll = null!, eventsScroll = null!, meScroll = null!;

    private UIPageBookvaultView? bookvaultPage;
    private UIPageEventsView? eventsPage;
    private UIPageMeView? mePage;

    public UIPageDiscoverView? DiscoverPage { get; private set; }

    /// <summary>Of the bottom canvas: the distance between two pages.</summary>
    public float PageWidth { get; private set; }

    private static float CanvasWidth => UIChiefDirector.Instance?.bottomCanvas.CanvasTrans.Box.Width ?? 0;

    public void SwitchToPage(int pageIndex)
    {
        Object.LocalPosition += new System.Numerics.Vector3(Object.Box.Width * (UILobbyScene.CurrentPageIndex - pageIndex), 0, 0);
        UILobbyScene.CurrentPageIndex = pageIndex;
        if (pageIndex == UILobbyScene.EventPageIndex)
            eventsPage?.InitView();
        else
        {
            if (pageIndex == UILobbyScene.CategroyPageIndex && bookvaultPage is { } books)
            {
                books.RefreshTabs();
                books.ToggleSort(books.CurIndex);
            }
            eventsPage?.StayToMove();
        }
        if (pageIndex == UILobbyScene.MePageIndex)
            mePage?.ShowMe();
        else
            mePage?.HideMe();
        mePage?.RefreshPage();
    }

    /// <summary>Puts the pages side by side again.</summary>
    public void RelocatedPages()
    {
        SceneObject[] pages = [discoverScroll, categoryScroll, eventsScroll, meScroll];
        for (var i = 0; i < pages.Length; i++)
            pages[i].Box.OffsetMin = pages[i].Box.OffsetMax = new System.Numerics.Vector2(PageWidth * i, 0);
    }

    public void RefreshPages() => DiscoverPage?.RefreshPage();

    public void FillDiscoverContent() => DiscoverPage = Fill<UIPageDiscoverView>(discoverScroll, "UIPageDiscoverView");

    public void FillBookvaultContent() => bookvaultPage = Fill<UIPageBookvaultView>(categoryScroll, "UIPageBookvaultView");

    public void FillEventsContent()
    {
        eventsPage = Fill<UIPageEventsView>(eventsScroll, "UIPageEventView");
        eventsPage?.InitView();
    }

    public void FillMeContent()
    {
        mePage = Fill<UIPageMeView>(meScroll, "UIPageMeView");
        mePage?.InitView();
    }

    protected override void OnCreate()
    {
        FillDiscoverContent();
        FillBookvaultContent();
        FillEventsContent();
        FillMeContent();
        TamberEventManager.AddListener<SwitchToPageEvent>(OnSwitchToPage);
    }

    protected override void OnDestroy() => TamberEventManager.RemoveListener<SwitchToPageEvent>(OnSwitchToPage);

    protected override void OnStart() => FitCanvas();

    protected override void OnUpdate()
    {
        if (CanvasWidth != PageWidth)
            FitCanvas();
    }

    private static T? Fill<T>(SceneObject parent, string name) where T : Component =>
        ResourcesAssetHelper.LoadComponent<T>($"UI/{UIStyleManager.Instance.GetUIFolderName(name)}/Views/{name}", parent);

    private void FitCanvas()
    {
        PageWidth = CanvasWidth;
        RelocatedPages();
    }

    private void OnSwitchToPage(SwitchToPageEvent change)
    {
        if (!change.trySwitch)
            SwitchToPage(change.pageIndex);
    }
}
