using System.Text;
using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>A wide tile: cover, title, tags, what the story is about, and how many like it.</summary>
public class UICategoryBookCell : Component
{
    [Field] protected Image bookPost = null!;
    [Field] protected SceneObject? UpdatingTag, FinishTag, TextRect;
    [Field] protected UITextLocalization nameText = null!, viewText = null!, desText = null!, _tagText = null!;
    [Field] protected Button button = null!;
    [Field] protected float flyDuration = 0.32f, flyOverWaitTime = 0.1f;
    [Field] protected Curve? flyCurve;

    private UIBookImageLoader? _imageLoader;

    public string storyCode { get; private set; } = "";

    public StoryEnterAnalyticsContext EnterAnalyticsContext { get; private set; } = StoryEnterAnalyticsContext.Empty;

    public EnterStorySource EnterSource { get; private set; } = EnterStorySource.lobby_poster;

    public UIBookImageLoader ImageLoader => _imageLoader ??= new UIBookImageLoader(bookPost);

    protected StoryInfoModel? data { get; private set; }

    protected virtual string TagSeparator => ", ";

    protected virtual string LogTag => nameof(UICategoryBookCell);

    /// <summary>The tags as a text with a parameter for each: their names are in the tables.</summary>
    public static string GetTagString(IReadOnlyList<string>? tags, out Dictionary<string, string> dictParams, string separator = ", ", string logTag = nameof(UICategoryBookCell))
    {
        dictParams = [];
        var line = new StringBuilder();
        for (var i = 0; i < (tags?.Count ?? 0); i++)
        {
            if (GameConfigManager.Instance.GetStoryTagData(tags![i]) is not { } tag)
            {
                LogUtil.Error($"[{logTag}] Unrecognized Tag ! {tags[i]}");
                continue;
            }
            line.Append(line.Length > 0 ? separator : "").Append($"${{Tag{i}}}");
            dictParams[$"Tag{i}"] = "Tag_" + tag.Tag;
        }
        return line.ToString();
    }

    internal static void ShowTags(UITextLocalization label, IReadOnlyList<string>? tags, string separator, string logTag) =>
        ShowTags(label, GetTagString(tags, out var parameters, separator, logTag), parameters);

    internal static void ShowTags(UITextLocalization label, string line, Dictionary<string, string> parameters)
    {
        label.ClearParams();
        foreach (var (name, id) in parameters)
            label.SetParam(name, id, UITextLocalization.EParamKeyType.NonStory);
        label.ShowWords(line);
    }

    public virtual void InitView(string code, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        (storyCode, EnterAnalyticsContext, EnterSource) = (code, analyticsContext ?? StoryEnterAnalyticsContext.Empty, source);
        ImageLoader.StoryCode = code;
        button.Clicked.RemoveAllListeners();
        button.Clicked.AddListener(TryOpenStoryLauncherView);
        data = GameConfigManager.Instance.GetStoryData(code);
        if (data is null)
            return;
        Object.Name = code;
        UIStoryImpressionReporter.InitReporter(Object, code, EnterAnalyticsContext, source);
        UpdatingTag?.SetActive(data.Updating);
        FinishTag?.SetActive(!data.Updating);
        nameText.text = "FULLNAME_" + data.Code;
        ShowLikes("0");
        desText.text = "DESC_" + code;
        ShowTags(_tagText, data.Tags, TagSeparator, LogTag);
        ImageLoader.TryDownloadSprite();
        RequestSummary();
    }

    public void RequestSummary()
    {
        var asked = storyCode;
        PlayerCommentsManager.Instance.RequestTopicSummary(asked, summary =>
        {
            if (this.Alive() && storyCode == asked)
                ShowLikes(StoryUtility.CalculateNumberToString(summary.LikeAmount));
        }, null);
    }

    public void TryOpenStoryLauncherView() => PosterFly.Begin(storyCode, ShowBookPosterFlyAnim);

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, bookPost, storyCode, EnterSource, EnterAnalyticsContext, flyDuration, flyCurve, flyOverWaitTime);

    protected override void OnEnable()
    {
        this.Listen<TopicLikesEvent>(OnLikes);
        if (storyCode.Length > 0)
            RequestSummary();
    }

    protected override void OnDestroy() => button.Clicked.RemoveAllListeners();

    protected override void OnLateUpdate() => ImageLoader.Display();

    private void OnLikes(TopicLikesEvent changed)
    {
        if (changed.Topic == storyCode)
            RequestSummary();
    }

    private void ShowLikes(string count) => viewText.SetParam("LIKENUM", count, refresh: true);
}

/// <summary>A story of a search.</summary>
public sealed class UISearchResultBookCell : UICategoryBookCell
{
    protected override string TagSeparator => " <size=30>|</size> ";

    protected override string LogTag => nameof(UISearchResultBookCell);
}

/// <summary>A part of a series.</summary>
public sealed class UISeriesBookCell : UICategoryBookCell;

/// <summary>Stands for a whole series and opens its parts.</summary>
public sealed class UICategorySeriesBookCell : UICategoryBookCell
{
    private static readonly (int Value, string Sign)[] Romans =
        [(1000, "M"), (900, "CM"), (500, "D"), (400, "CD"), (100, "C"), (90, "XC"), (50, "L"), (40, "XL"), (10, "X"), (9, "IX"), (5, "V"), (4, "IV"), (1, "I")];

    [Field] private UITextLocalization seriesText = null!;

    public static string IntToRoman(int num)
    {
        var text = new StringBuilder();
        foreach (var (value, sign) in Romans)
            for (; num >= value; num -= value)
                text.Append(sign);
        return text.ToString();
    }

    public override void InitView(string code, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        base.InitView(code, analyticsContext, source);
        if (data is null)
            return;
        seriesText.Object.SetActive(data.Series?.Id is { Length: > 0 });
        if (data.Series?.Id is { Length: > 0 } id)
            seriesText.SetParam("ORDER", IntToRoman(GameConfigManager.Instance.GetSeriesLatestOrder(id)), refresh: true);
        button.Clicked.RemoveAllListeners();
        button.Clicked.AddListener(OpenSeriesView);
    }

    public void OpenSeriesView()
    {
        if (data?.Series?.Id is not { Length: > 0 } id || WindowManager.Instance?.LoadPage<UISubviewSeriesList>() is not { } list)
            return;
        list.Init([.. Enumerable.Reverse(GameConfigManager.Instance.GetStoriesInSeries(id) ?? [])], new StoryEnterAnalyticsContext("series", "", 0, "", 0), EnterSource);
        list.Open();
    }
}

public enum CategoryBookCellType
{
    Normal,
    Series,
}

/// <summary>The library's list.</summary>
public sealed class UICategoryBookGroup : Component
{
    /// <summary>So few stories would leave most of the page empty: they have the large tiles.</summary>
    private const int Few = 2;

    [Field] private UICategoryBookCell BookCellTemplate = null!, LargeBookCellTemplate = null!;
    [Field] private UICategorySeriesBookCell? SeriesBookCellTemplate, LargeSeriesBookCellTemplate;
    [Field] private UIRect Content = null!;

    private readonly Dictionary<(CategoryBookCellType Type, bool IsLarge), List<UICategoryBookCell>> BookCellDic = [];
    private readonly GradualFilling filling = new();

    public void Init(List<string>? bookNameList, CategoryBookCellType type, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        Content.Object.LocalPosition = Content.Object.LocalPosition with { Y = 0 };
        HideAll();
        var stories = (bookNameList ?? []).Where(LobbyStories.CanShow).ToList();
        var isLarge = stories.Count <= Few;
        if (!BookCellDic.TryGetValue((type, isLarge), out var cells))
            BookCellDic[(type, isLarge)] = cells = [];
        filling.Begin(stories.Count, slot =>
        {
            if (slot == cells.Count)
                cells.Add(GetTemplate(type, isLarge).Instantiate(Content.Object));
            cells[slot].Object.SetActive(true);
            cells[slot].InitView(stories[slot], (analyticsContext ?? StoryEnterAnalyticsContext.Empty) with { SlotIndex = slot }, source);
        });
    }

    public void HideAll()
    {
        filling.Stop();
        foreach (var cells in BookCellDic.Values)
            CellList.HideFrom(cells, 0);
    }

    public UICategoryBookCell GetTemplate(CategoryBookCellType type, bool isLarge = false)
    {
        var series = isLarge ? LargeSeriesBookCellTemplate : SeriesBookCellTemplate;
        if (type == CategoryBookCellType.Series && series.Alive())
            return series;
        return isLarge ? LargeBookCellTemplate : BookCellTemplate;
    }

    // An empty list stays empty.

    public void ShowEmptyBook() { }

    public void HideEmptyBook() { }

    protected override void OnUpdate() => filling.Continue();
}

/// <summary>The stories that a search has found, or a word that there are none.</summary>
public sealed class UISearchResultBookGroup : Component
{
    [Field] private SceneObject Content = null!, EmptyObj = null!;
    [Field] private List<UISearchResultBookCell> BookCellList = [];

    private readonly GradualFilling filling = new();

    public void Init(List<string> bookNameList)
    {
        HideAll();
        var stories = bookNameList.Where(LobbyStories.CanShow).ToList();
        Content.SetActive(stories.Count > 0);
        EmptyObj.SetActive(stories.Count == 0);
        filling.Begin(stories.Count, slot => CellList.At(BookCellList, slot)
            .InitView(stories[slot], new StoryEnterAnalyticsContext("search_result", "", slot, "", 0), EnterStorySource.page_search));
    }

    public void HideAll()
    {
        filling.Stop();
        CellList.HideFrom(BookCellList, 0);
    }

    public void ShowEmptyBook() => Init([]);

    protected override void OnUpdate() => filling.Continue();
}
