namespace Quorvel.UI;

/// <summary>A story was entered: the lists over the lobby go.</summary>
public sealed class CloseDetailListEvent : TamberGameEvent;

/// <summary>A story's page was closed: the lists below it are in front again.</summary>
public sealed class ResumeDetailListEvent : TamberGameEvent;

/// <summary>A list of stories over the whole lobby.</summary>
public abstract class LobbyListView : UIOrvaneAnimView
{
    [Field] protected UIRect Content = null!;

    private protected readonly GradualFilling filling = new();
    private bool isLeaving;

    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        ShowBalancesOnly();
    }

    public override void Resume()
    {
        base.Resume();
        ShowBalancesOnly();
    }

    public override void Close()
    {
        isLeaving = true;
        base.Close();
        TamberEventManager.Raise(new ShowLogoEvent());
    }

    protected override void OnEnable()
    {
        this.Listen<CloseDetailListEvent>(OnCloseDetailList);
        this.Listen<ResumeDetailListEvent>(OnResumeDetailList);
    }

    protected override void OnUpdate() => filling.Continue();

    private static void ShowBalancesOnly()
    {
        TamberEventManager.Raise(new HideLogoEvent());
        TamberEventManager.Raise(new ShowStatusEvent());
    }

    private void OnCloseDetailList(CloseDetailListEvent _) => Close();

    private void OnResumeDetailList(ResumeDetailListEvent _)
    {
        // Who taps a story's page away and then presses Escape closes the list while the page is still on its way out.
        if (!isLeaving)
            ShowBalancesOnly();
    }
}

/// <summary>All stories of a row.</summary>
public sealed class UISubviewDetailList : LobbyListView
{
    [Field] private UITextLocalization Title = null!;
    [Field] private SceneObject NormalGroup = null!;
    [Field] private SceneObject? TagGroup, ProgressGroup, WeeklyGroup;
    [Field] private List<UIBookCell> NormalCellList = [], TagCellList = [], ProgressCellList = [], WeeklyCellList = [];

    public void InitNormal(string titleTranslateId, List<string> bookNames, StoryEnterAnalyticsContext? sourceAnalyticsContext, EnterStorySource source) =>
        Init(titleTranslateId, NormalGroup, NormalCellList, bookNames, sourceAnalyticsContext, source);

    public void InitTag(string titleTranslateId, List<string> bookNames, StoryEnterAnalyticsContext? sourceAnalyticsContext, EnterStorySource source) =>
        Init(titleTranslateId, TagGroup, TagCellList, bookNames, sourceAnalyticsContext, source);

    public void InitProgress(string titleTranslateId, List<string> bookNames, StoryEnterAnalyticsContext? sourceAnalyticsContext, EnterStorySource source) =>
        Init(titleTranslateId, ProgressGroup, ProgressCellList, bookNames, sourceAnalyticsContext, source);

    public void InitWeekly(string titleTranslateId, List<ContentPreviewModel> contentPreviewList,
        StoryEnterAnalyticsContext? sourceAnalyticsContext, EnterStorySource source) =>
        Init(titleTranslateId, WeeklyGroup, WeeklyCellList, contentPreviewList, static preview => preview.Code, UIWeeklyBookList.ParamOf,
            "content_preview", sourceAnalyticsContext, source);

    private void Init(string title, SceneObject? group, List<UIBookCell> cells, List<string> books, StoryEnterAnalyticsContext? origin, EnterStorySource source) =>
        Init(title, group, cells, books, static name => name, static _ => [], "normal", origin, source);

    private void Init<T>(string title, SceneObject? group, List<UIBookCell> cells, List<T> items, Func<T, string?> codeOf, Func<T, Dictionary<string, object>> paramOf,
        string fallbackSubtype, StoryEnterAnalyticsContext? origin, EnterStorySource source)
    {
        Title.text = title;
        origin ??= StoryEnterAnalyticsContext.Empty;
        if (group is null || cells.Count == 0)
            (group, cells) = (NormalGroup, NormalCellList);
        foreach (var other in (SceneObject?[])[NormalGroup, TagGroup, ProgressGroup, WeeklyGroup])
            other?.SetActive(other == group);
        var subtype = origin.RowSubtype.Length > 0 ? origin.RowSubtype
            : origin.RowType.Length > 0 ? origin.RowType
            : fallbackSubtype;
        CellList.HideFrom(cells, 0);
        var stories = items.Where(item => LobbyStories.CanShow(codeOf(item))).ToList();
        filling.Begin(stories.Count, slot => CellList.At(cells, slot)
            .InitView(codeOf(stories[slot])!, paramOf(stories[slot]), origin with { RowType = "detail_list", RowSubtype = subtype, SlotIndex = slot }, source));
        Layout.RebuildNow(Content);
    }
}

/// <summary>The parts of a series, the newest first.</summary>
public sealed class UISubviewSeriesList : LobbyListView
{
    [Field] private List<UISeriesBookCell> SeriesBookCellList = [];

    public void Init(List<string> bookNames, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        CellList.HideFrom(SeriesBookCellList, 0);
        var stories = bookNames.Where(LobbyStories.CanShow).ToList();
        filling.Begin(stories.Count, slot => CellList.At(SeriesBookCellList, slot)
            .InitView(stories[slot], (analyticsContext ?? StoryEnterAnalyticsContext.Empty) with { SlotIndex = slot }, source));
        Layout.RebuildNow(Content);
    }
}
