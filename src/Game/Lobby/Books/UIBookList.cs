using Quorvel.Assets;
using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>A row of the Discover page.</summary>
public abstract class UIDiscoverCell : Component
{
    public virtual void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext) { }

    public virtual void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source) => InitBookList(names, analyticsContext);

    public virtual void SetTitle(string localizationId) { }
}

/// <summary>Covers side by side under a title, with a button for the whole list.</summary>
public class UIBookList : UIDiscoverCell
{
    /// <summary>With nothing to show: a placeholder, or no row at all.</summary>
    [Field] protected bool IsShowEmptyBook;

    [Field] protected UITextLocalization? groupTitle;
    [Field] protected Button? MoreButton;
    [Field] protected List<UIBookCell> bookList = [];
    [Field] protected UIBookEmptyCell? emptyCell;

    /// <summary>Below 1: all.</summary>
    [Field] protected int bookListMax = -1;

    [Field] protected UIElasticScrollViewData? ElasticScrollViewData;
    [Field] protected UIRect Content = null!;

    private List<string>? bookNameList;

    public StoryEnterAnalyticsContext EnterAnalyticsContext { get; protected set; } = StoryEnterAnalyticsContext.Empty;

    public EnterStorySource EnterSource { get; protected set; } = EnterStorySource.lobby_poster;

    public override void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext) =>
        InitBookList(names, analyticsContext, EnterStorySource.lobby_poster);

    public override void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        bookNameList = names;
        Fill(names ?? [], static name => name, static _ => [], analyticsContext, source);
    }

    public override void SetTitle(string localizationId)
    {
        if (groupTitle.Alive())
            groupTitle.text = localizationId;
    }

    public void ClearAllBook() => CellList.HideFrom(bookList, 0);

    public void ShowEmptyBook()
    {
        if (emptyCell.Alive())
            emptyCell.InitView();
    }

    public void CloseEmptyBook()
    {
        if (emptyCell.Alive())
            emptyCell.CloseCell();
    }

    /// <summary>Back to the first cover.</summary>
    public void Reset() => Content.AnchoredPosition = default;

    /// <summary>A row that is shorter than its window stays at the left.</summary>
    public void ChangeScrollViewData() => ChangeScrollViewData(this, Content, ElasticScrollViewData);

    public virtual void ShowMoreView() => OpenDetailList(static (list, row) =>
        list.InitNormal(row.groupTitle?.GetLocalizeId() ?? "", row.bookNameList ?? [], row.EnterAnalyticsContext, row.EnterSource));

    public void ShowMoreViewTag() => OpenDetailList(static (list, row) =>
        list.InitTag(row.groupTitle?.GetLocalizeId() ?? "", row.bookNameList ?? [], row.EnterAnalyticsContext, row.EnterSource));

    public void ShowMoreViewRank() => OpenDetailList(static (list, row) =>
        list.InitProgress(row.groupTitle?.GetLocalizeId() ?? "", row.bookNameList ?? [], row.EnterAnalyticsContext, row.EnterSource));

    protected void OpenDetailList(Action<UISubviewDetailList, UIBookList> init)
    {
        if (WindowManager.Instance?.LoadPage<UISubviewDetailList>() is not { } list)
            return;
        init(list, this);
        list.Open();
    }

    protected void Fill<T>(IReadOnlyList<T> items, Func<T, string?> codeOf, Func<T, Dictionary<string, object>> paramOf,
        StoryEnterAnalyticsContext? context, EnterStorySource source)
    {
        (EnterAnalyticsContext, EnterSource) = (context ?? StoryEnterAnalyticsContext.Empty, source);
        CloseEmptyBook();
        Object.SetActive(true);
        var shown = 0;
        foreach (var item in bookListMax >= 1 ? items.Take(bookListMax) : items)
            if (codeOf(item) is { } code && LobbyStories.CanShow(code))
            {
                CellList.At(bookList, shown).InitView(code, paramOf(item), EnterAnalyticsContext with { SlotIndex = shown }, source);
                shown++;
            }
        CellList.HideFrom(bookList, shown);
        if (shown == 0)
        {
            if (IsShowEmptyBook)
                ShowEmptyBook();
            else
                Object.SetActive(false);
        }
        ChangeScrollViewData();
    }

    internal static void ChangeScrollViewData(Component row, UIRect content, UIElasticScrollViewData? data) => Tweens.Call(0.01f, () =>
    {
        Layout.RebuildNow(content);
        if (data.Alive() && data.WindowRect is { } window && content.Width < window.Width)
            (data.RightWidth, data.LeftWidth) = (0, window.Width - content.Width);
    }).OwnedBy(row);
}

/// <summary>What comes out this week, each with its day.</summary>
public sealed class UIWeeklyBookList : UIBookList
{
    private List<ContentPreviewModel> bookContentPreviewList = [];

    public void InitContentPreviewList(List<ContentPreviewModel> list,
        StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source = EnterStorySource.lobby_poster)
    {
        bookContentPreviewList = list;
        Fill(list, static preview => preview.Code, ParamOf, analyticsContext, source);
    }

    public override void ShowMoreView() =>
        OpenDetailList((list, row) => list.InitWeekly(groupTitle?.GetLocalizeId() ?? "", bookContentPreviewList, row.EnterAnalyticsContext, row.EnterSource));

    internal static Dictionary<string, object> ParamOf(ContentPreviewModel preview) => new() { [UIBookCellWeekly.DayOfWeek] = preview.DayOfWeek.ToString() };
}

/// <summary>The tags as tiles that lead into the library.</summary>
public sealed class UICategoryList : UIDiscoverCell
{
    [Field] private Button? _btnMore;
    [Field] private UIElasticScrollViewData? _elasticScrollViewData;
    [Field] private UIRect _content = null!;

    private readonly Dictionary<string, UICategoryCell> _cells = [];

    public override void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext)
    {
        ClearAllCell();
        var tags = GameConfigManager.Instance.GetStoryTags().Where(static tag => tag is { Enabled: true, Tag.Length: > 0 }).Select(static tag => tag.Tag!).ToList();
        Object.SetActive(tags.Count > 0);
        if (tags.Count == 0)
            return;
        if (GetTemplate() is not { } template)
        {
            LogUtil.Error("Load UICategoryCell template Failed!");
            return;
        }
        foreach (var tag in tags)
        {
            if (_cells.TryGetValue(tag, out var cell))
                LogUtil.Error("Category Duplicate! " + tag);
            else
                _cells[tag] = cell = template.Instantiate(_content.Object);
            cell.InitView(tag);
        }
        UIBookList.ChangeScrollViewData(this, _content, _elasticScrollViewData);
    }

    public static UICategoryCell? GetTemplate() =>
        ResourcesAsset.Load<SceneObject>($"UI/{UIStyleManager.Instance.GetUIFolderName("UICategoryCell")}/Prefab/UICategoryCell")?.Get<UICategoryCell>();

    public static void ShowMoreView() => TamberEventManager.Raise(new SwitchToLibraryEvent());

    public void ClearAllCell()
    {
        foreach (var cell in _cells.Values)
            if (cell.Alive())
            {
                // Out of the row at once: the layout of this frame must not count it.
                cell.Object.SetParent(null);
                cell.Object.Destroy();
            }
        _cells.Clear();
    }

    protected override void OnEnable() => _btnMore?.Clicked.AddListener(ShowMoreView);

    protected override void OnDisable() => _btnMore?.Clicked.RemoveAllListeners();
}

public sealed class UICategoryCell : Component
{
    [Field] private Button? _btnCell;
    [Field] private UITextLocalization _nameText = null!;
    [Field] private Image _image = null!;
    [Field] private string _tagNameIdPrefix = "Tag_";

    private LobbyImageLoader? loader;
    private string _tagId = "";

    public void InitView(string tagId)
    {
        _tagId = tagId;
        _nameText.text = _tagNameIdPrefix + tagId;
        TryDownloadSprite();
    }

    public void TryDownloadSprite()
    {
        loader ??= new LobbyImageLoader(_image, "Cards/Default/CategoryDefault",
            static tag => ResourcesWrapper.CategoryCardLoadablePath(tag, fallbackDefault: false),
            static tag => ResourcesWrapper.LoadCategoryCards(tag, fallbackDefault: false));
        loader.StoryCode = _tagId;
        loader.TryDownloadSprite();
    }

    public void OnCellClicked()
    {
        TamberEventManager.Raise(new SwitchToLibraryEvent());
        TamberEventManager.Raise(new CategorySwitchToTagEvent(_tagId));
    }

    protected override void OnEnable() => _btnCell?.Clicked.AddListener(OnCellClicked);

    protected override void OnDisable() => _btnCell?.Clicked.RemoveAllListeners();

    protected override void OnLateUpdate() => loader?.Display();
}
