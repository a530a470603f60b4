using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>A kind of row that the catalogue can ask for.</summary>
public sealed class DiscoverShowCell
{
    /// <summary>As the catalogue names it.</summary>
    [Field] public string ShowName = "";

    [Field] public SceneObject Root = null!;
    [Field] public UIDiscoverCell BookList = null!;

    /// <summary>The catalogue may ask for several such rows: the template row only serves for copies.</summary>
    [Field] public bool IsMulti;

    internal readonly List<UIDiscoverCell> ListGroup = [];
}

/// <summary>The first page: rows of stories as the catalogue orders them, and the library with all stories by tag.</summary>
public sealed class UIPageDiscoverView : Component
{
    private const string AllTabName = "All", SeriesTabName = "Series", FavoritesKey = "TopicsWithReaction", FavoritesRow = "MyFavorite";
    private const float LongestPause = 60;

    private static readonly RefreshTopBlurStatusEvent topBlurStatus = new();

    [Field] private UIStoryCarousel? Carousel;
    [Field] private List<DiscoverShowCell> DiscoverShowCellList = [];
    [Field] private UITapBar TapBar = null!;
    [Field] private SceneObject DiscoverGroup = null!, LibraryGroup = null!;
    [Field] private UIRect _Content = null!;

    /// <summary>Grow by the display's cut-outs; the last also keeps the last row above the navigation.</summary>
    [Field] private SceneObject? topArea, topArea2, bottomArea;

    [Field] private UICategoryTabGroup? TabGroup;
    [Field] private UICategoryBookGroup? BookGroup;

    /// <summary>Stops all taps on the way into a story.</summary>
    [Field] private SceneObject? Mask;

    private bool IsInitStoryCarousel, isAskingForFavorites;
    private int curTabIndex, failedTries;
    private List<string> TagListName = [];

    public void RefreshPage()
    {
        TapBar.Init();
        TapBar.RegisterTapAction(0, () => ShowTab(0));
        TapBar.RegisterTapAction(1, () => ShowTab(1));
        TapBar.ToggleSort(curTabIndex);
        if (!IsInitStoryCarousel && Carousel.Alive())
        {
            IsInitStoryCarousel = true;
            Carousel.InitStories(LobbyStories.WithOwnFirst(GameConfigManager.Instance.GetCarouselStories()));
        }
        else if (Carousel.Alive())
            Carousel.RefreshWays();
        InitStoryList();
        RefreshLayout();
        ReopenLauncher();
    }

    public void OpenMask() => Mask?.SetActive(true);

    public void TryOpenStoryLauncherView(string storyCode) => PosterFly.Jump(storyCode, EnterStorySource.me_day_pass, null);

    /// <summary>Fills the library with the stories of a tag.</summary>
    public void OnTab(string tabName)
    {
        if (!BookGroup.Alive())
            return;
        var catalogue = GameConfigManager.Instance;
        var (stories, type, context) = tabName switch
        {
            AllTabName => (catalogue.GetAllStoryCodes(), CategoryBookCellType.Normal, new StoryEnterAnalyticsContext("category", "all", 0, "", 0)),
            SeriesTabName => (catalogue.GetStoryCodesWithTag(tabName), CategoryBookCellType.Series, new StoryEnterAnalyticsContext("series", "", 0, "", 0)),
            _ => (catalogue.GetStoryCodesWithTag(tabName), CategoryBookCellType.Normal, new StoryEnterAnalyticsContext("category", tabName, 0, "", 0)),
        };
        BookGroup.Init(stories, type, context, EnterStorySource.page_library);
    }

    /// <summary>How many visible rows stand above.</summary>
    public int GetVisibleDiscoverRowIndex(SceneObject? row) => Math.Max(0, VisibleRows.IndexOf(row!));

    public static bool IsVisibleDiscoverRow(SceneObject row) => row.ActiveSelf && (row.Get<UIRect>() is null || row.Box.Height > 0);

    public static void ApplyDiscoverRowIndexToSubtree(SceneObject row, int index)
    {
        if (row.Get<UIStoryCarousel>() is { } carousel)
            carousel.SetDiscoverRowIndex(index);
        foreach (var reporter in row.GetAllInChildren<UIStoryImpressionReporter>(includeInactive: true))
            reporter.RefreshRowIndex(index);
    }

    public void FinalizeDiscoverRowAnalyticsIndices()
    {
        Layout.RebuildNow(DiscoverGroup);
        var rows = VisibleRows;
        for (var i = 0; i < rows.Count; i++)
            ApplyDiscoverRowIndexToSubtree(rows[i], i);
    }

    private List<SceneObject> VisibleRows => [.. DiscoverGroup.Children.Where(IsVisibleDiscoverRow)];

    protected override void OnCreate()
    {
        PageMargins.LeaveCutouts([topArea, topArea2], bottomArea);
        RefreshPage();
    }

    protected override void OnStart()
    {
        if (!TabGroup.Alive())
            return;
        TagListName = [.. GameConfigManager.Instance.GetStoryTags().Where(static tag => tag is { Enabled: true, Tag.Length: > 0 }).Select(static tag => tag.Tag!)];
        TabGroup.Init(TagListName, OnTab);
        if (TagListName.Count > 0)
            TabGroup.OnTab(TagListName[0]);
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshDiscoverPageViewEvent>(OnRefresh);
        this.Listen<CategorySwitchToTagEvent>(OnCategorySwitchToTag);
        this.Listen<SwitchToLibraryEvent>(OnSwitchToLibrary);
        this.Listen<TopicLikesEvent>(OnLikes);
    }

    protected override void OnLateUpdate()
    {
        topBlurStatus.scrollOffset = _Content.Object.LocalPosition.Y;
        TamberEventManager.Raise(topBlurStatus);
    }

    private void OnRefresh(RefreshDiscoverPageViewEvent _) => RefreshPage();

    private void OnCategorySwitchToTag(CategorySwitchToTagEvent e)
    {
        OnTab(e.Tag);
        if (!TabGroup.Alive())
            return;
        TabGroup.OnTab(e.Tag);
        TabGroup.ScrollToTag(e.Tag);
    }

    private void OnSwitchToLibrary(SwitchToLibraryEvent _) => TapBar.ToggleSort(1);

    private void OnLikes(TopicLikesEvent _)
    {
        if (GameConfigManager.Instance.GetStoryTypes().Any(static type => type is { Enabled: true, TypeName: FavoritesRow })
            && DiscoverShowCellList.Find(static row => row.ShowName == FavoritesRow) is { } row)
            ShowFavorites(row);
    }

    private void ShowTab(int index)
    {
        curTabIndex = index;
        DiscoverGroup.SetActive(index == 0);
        LibraryGroup.SetActive(index == 1);
        Layout.RebuildNow(_Content);
    }

    private void InitStoryList()
    {
        foreach (var template in DiscoverShowCellList)
        {
            template.Root.SetActive(false);
            foreach (var copy in template.ListGroup)
                copy.Object.SetActive(false);
        }
        foreach (var type in GameConfigManager.Instance.GetStoryTypes())
            if (type is { Enabled: true } && DiscoverShowCellList.Find(row => row.ShowName == type.TypeName) is { } row)
                Build(row, type);
        bottomArea?.SetAsLastSibling();
        FinalizeDiscoverRowAnalyticsIndices();
    }

    private void Build(DiscoverShowCell row, TypeModel type)
    {
        var catalogue = GameConfigManager.Instance;
        var category = type.Category ?? "";
        var title = "LOBBY_DISCOVER_" + category.ToUpperInvariant();
        switch (type.TypeName)
        {
            case "Languages":
                if (category == DataEntityManager.Instance.LanguageCode.ToString())
                    Fill(row, catalogue.GetSpecialRecommendStoriesForDisplay(category), Context("category", category), title);
                break;
            case "Weekly":
                var weeklyContext = Place(row.Root, Context("weekly", ""));
                (row.BookList as UIWeeklyBookList)?.InitContentPreviewList(catalogue.GeContentPreviewList(), weeklyContext, EnterStorySource.page_discover);
                break;
            case "Bookvault":
                Fill(row, PlayerDataManager.Instance.VisitedStories, Context("bookvault", ""));
                break;
            case "CategoryTypes":
                if (title == "LOBBY_DISCOVER_EDITORCHOICE"
                    && DataEntityManager.Instance.GetKVBool("EditorChoiceOnlyForNewPlayer") && !PlayerDataManager.Instance.CheckIsNewPlayer())
                    break;
                var list = row.ListGroup.Find(static copy => !copy.Object.ActiveSelf);
                if (list is null)
                    row.ListGroup.Add(list = row.BookList.Instantiate(row.BookList.Object.Parent));
                var context = category.ToLowerInvariant() is "editorchoice" or "kids" ? Context(category.ToLowerInvariant(), "") : Context("category", category);
                context = Place(list.Object, context);
                list.InitBookList(catalogue.GetSpecialRecommendStoriesForDisplay(category), context, EnterStorySource.page_discover);
                list.SetTitle(title);
                break;
            case FavoritesRow:
                BuildFavorites(row);
                break;
            case "WatchAD":
                if (AdvertisementManager.IsShowLobbyAd())
                    Fill(row, null, null);
                break;
            case "Category" or "VIPCard":
                Fill(row, null, null);
                break;
            case "TopCharts":
                Fill(row, null, Context("topcharts", ""));
                break;
            default:
                LogUtil.Error(type.TypeName + " is not exist!");
                break;
        }
    }

    private static StoryEnterAnalyticsContext Context(string type, string subtype) => new(type, subtype, 0, "", 0);

    private void Fill(DiscoverShowCell row, List<string>? stories, StoryEnterAnalyticsContext? context, string title = "")
    {
        row.BookList.InitBookList(stories, Place(row.Root, context), EnterStorySource.page_discover);
        if (title.Length > 0)
            row.BookList.SetTitle(title);
    }

    /// <summary>Shows the row below all that are there already.</summary>
    private StoryEnterAnalyticsContext Place(SceneObject row, StoryEnterAnalyticsContext? context)
    {
        row.SetActive(true);
        row.SetAsLastSibling();
        return (context ?? StoryEnterAnalyticsContext.Empty) with { RowIndex = GetVisibleDiscoverRowIndex(row) };
    }

    private void BuildFavorites(DiscoverShowCell row)
    {
        Fill(row, [.. PlayerCommentsManager.Instance.MyFavoriteTopic], Context("myfavorite", ""));
        if (!isAskingForFavorites && PlayerCommentsManager.Instance.IsRequestAfterCD(FavoritesKey))
            AskForFavorites(row);
    }

    private void AskForFavorites(DiscoverShowCell row)
    {
        var comments = PlayerCommentsManager.Instance;
        isAskingForFavorites = true;
        RequestManager.Instance.GetTopicsWithReaction(ECommentReaction.Like,
            reply =>
            {
                (isAskingForFavorites, failedTries) = (false, 0);
                comments.SetMyFavoriteTopic(reply.Topics);
                comments.UpdateRequestCD(FavoritesKey);
                if (this.Alive())
                    ShowFavorites(row);
            },
            () =>
            {
                // One question at a time, each later than the one before.
                if (this.Alive())
                    Tweens.Call(Math.Min(LongestPause, 1 << Math.Min(6, failedTries++)), () => AskForFavorites(row)).OwnedBy(this);
            });
    }

    private void ShowFavorites(DiscoverShowCell row)
    {
        row.BookList.InitBookList([.. PlayerCommentsManager.Instance.MyFavoriteTopic],
            Context("myfavorite", "") with { RowIndex = GetVisibleDiscoverRowIndex(row.Root) }, EnterStorySource.page_discover);
        RefreshLayout();
    }

    /// <summary>Texts and rows have their sizes a moment later.</summary>
    private void RefreshLayout() => Tweens.Call(0.1f, () =>
    {
        Layout.RebuildNow(_Content);
        FinalizeDiscoverRowAnalyticsIndices();
    }).OwnedBy(this);

    /// <summary>The language was changed on a story's own page: that page comes back.</summary>
    private void ReopenLauncher()
    {
        var director = OrvaneSceneDirector.Instance;
        if (GameConfigManager.Instance.IsStoryAvailable(director.SwitchLanguageStoryCode))
            TryOpenStoryLauncherView(director.SwitchLanguageStoryCode);
        director.SwitchLanguageStoryCode = "";
    }
}
