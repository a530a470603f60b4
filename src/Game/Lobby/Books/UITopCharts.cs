using Quorvel.Assets;
using Quorvel.Config.Remote;

namespace Quorvel.UI;

/// <summary>One story of a chart.</summary>
public sealed class UIChartsBookCell : Component
{
    private const string _tagTextIdPrefix = "Tag_";

    [Field] private Image _chartImage = null!;
    [Field] private UITextLocalization BookNameText = null!, BookTagText = null!, DataText = null!;
    [Field] private Button Btn = null!;
    [Field] private SceneObject? TextGroup;
    [Field] private float flyDuration = 0.32f, flyOverWaitTime = 0.1f;
    [Field] private Curve? flyCurve;

    private LobbyImageLoader? loader;
    private string _storyCode = "";
    private StoryEnterAnalyticsContext context = StoryEnterAnalyticsContext.Empty;
    private EnterStorySource source = EnterStorySource.lobby_poster;

    /// <summary>One decimal above a thousand: 12.3k.</summary>
    public static string DataFormat(long data) => Math.Max(0, data) switch
    {
        <= 999 and var small => small.ToString(),
        <= 999_999 and var thousands => CountText.WithTenths(thousands / 1e3) + "k",
        <= 999_999_999 and var millions => CountText.WithTenths(millions / 1e6) + "m",
        var billions => CountText.WithTenths(billions / 1e9) + "b",
    };

    public void InitCell(TopChartItem story, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        (_storyCode, context, this.source) = (story.Code ?? "", analyticsContext ?? StoryEnterAnalyticsContext.Empty, source);
        if (GameConfigManager.Instance.GetStoryData(_storyCode) is not { } data)
            return;
        Object.Name = _storyCode;
        UIStoryImpressionReporter.InitReporter(Object, _storyCode, context, source);
        BookNameText.text = "FULLNAME_" + data.Code;
        BookTagText.text = data.Tags is [{ Length: > 0 } tag, ..] ? _tagTextIdPrefix + tag : "";
        var reads = story.PVValue + story.BaseValue;
        DataText.text = DataFormat(reads);
        DataText.Object.SetActive(reads > 0);
        TryDownloadSprite();
        if (TextGroup is not null)
            Layout.RebuildNow(TextGroup);
    }

    public void TryDownloadSprite()
    {
        loader ??= new LobbyImageLoader(_chartImage, "Cards/Default/ChartDefault",
            static code => ResourcesWrapper.StoryChartCardsLoadablePath(code, fallbackDefault: false),
            static code => ResourcesWrapper.LoadStoryChartCards(code, fallbackDefault: false));
        loader.StoryCode = _storyCode;
        loader.TryDownloadSprite();
    }

    public void TryOpenStoryLauncherView() => PosterFly.Begin(_storyCode, ShowBookPosterFlyAnim);

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, _chartImage, _storyCode, source, context, flyDuration, flyCurve, flyOverWaitTime);

    protected override void OnEnable() => Btn.Clicked.AddListener(TryOpenStoryLauncherView);

    protected override void OnDisable() => Btn.Clicked.RemoveAllListeners();

    protected override void OnLateUpdate() => loader?.Display();
}

/// <summary>One chart, as long as its template.</summary>
public sealed class UIChartsCell : Component
{
    [Field] private List<UIChartsBookCell> ChartsBookCellList = [];

    public void Init(IReadOnlyList<TopChartItem> items, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        for (var i = 0; i < ChartsBookCellList.Count; i++)
        {
            ChartsBookCellList[i].Object.SetActive(i < items.Count);
            if (i < items.Count)
                ChartsBookCellList[i].InitCell(items[i], (analyticsContext ?? StoryEnterAnalyticsContext.Empty) with { SlotIndex = i }, source);
        }
    }
}

/// <summary>What is read most: ever, and this month.</summary>
public sealed class UITopCharts : UIDiscoverCell
{
    [Field] private UIChartsCell AllTimePopularCharts = null!, TrendingThisMonthCharts = null!;
    [Field] private UIElasticScrollViewData? ElasticScrollViewData;
    [Field] private UIRect Content = null!;

    public override void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext) =>
        InitBookList(names, analyticsContext, EnterStorySource.lobby_poster);

    public override void InitBookList(List<string>? names, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        var context = (analyticsContext ?? StoryEnterAnalyticsContext.Empty) with { RowType = "topcharts", SlotIndex = 0 };
        var everRead = GameConfigManager.Instance.GetAllTimePopularTopCharts() ?? [];
        Object.SetActive(everRead.Count > 0);
        AllTimePopularCharts.Init(everRead, context with { RowSubtype = "alltime" }, source);
        TrendingThisMonthCharts.Init(GameConfigManager.Instance.GetMonthTrendingTopCharts() ?? [], context with { RowSubtype = "month" }, source);
        ChangeScrollViewData();
    }

    public void ChangeScrollViewData() => UIBookList.ChangeScrollViewData(this, Content, ElasticScrollViewData);
}

/// <summary>The chart below the search.</summary>
public sealed class UISearchChart : Component
{
    [Field] private UIChartsCell AllTimePopularCharts = null!;

    protected override void OnStart()
    {
        var everRead = GameConfigManager.Instance.GetAllTimePopularTopCharts() ?? [];
        Object.SetActive(everRead.Count > 0);
        AllTimePopularCharts.Init(everRead, new StoryEnterAnalyticsContext("topcharts", "alltime", 0, "", 0), EnterStorySource.page_search);
    }
}
