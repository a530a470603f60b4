using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player's own reading list: the story read last, what the player likes, what was opened.</summary>
public sealed class UIPageBookvaultView : Component
{
    private static readonly StoryEnterAnalyticsContext resumeContext = new("continue", "", 0, "", 0);

    [Field] private SceneObject ResumeArea = null!, FavouriteGroup = null!, HistoryGroup = null!, NoBookGroup = null!;
    [Field] private Image ResumeBookPoster = null!;
    [Field] private UITextLocalization ResumeBookTitle = null!, ResumeBookChapterText = null!, ResumeBookState = null!, ResumeBookGo = null!;
    [Field] private TicketPrice? ticketPrice;
    [Field] private List<UITextLocalization> FavouriteTabs = [], HistoryTabs = [];
    [Field] private List<UIBookCell> FavouriteCellList = [], HistoryCellList = [];
    [Field] private List<SceneObject> TabSelectedTexts = [], TabUnSelectedTexts = [];
    [Field] private UIRect _Content = null!;

    private readonly Dictionary<int, Action> TapActions = [];
    private LobbyImageLoader? posterLoader;
    private string ResumeStoryName = "";

    /// <summary>0 favourites, 1 opened.</summary>
    public int CurIndex { get; private set; }

    private static IReadOnlyList<string> Favourites => [.. PlayerCommentsManager.Instance.MyFavoriteTopic.Where(IsThere)];

    private static IReadOnlyList<string> History => [.. PlayerDataManager.Instance.VisitedStories.Where(IsThere)];

    public void RegisterTapAction(int index, Action action) => TapActions[index] = action;

    /// <summary>Fills the tab also when it is chosen already.</summary>
    public void ToggleSort(int index)
    {
        CurIndex = index;
        for (var i = 0; i < TabSelectedTexts.Count; i++)
        {
            TabSelectedTexts[i].SetActive(i == index);
            TabUnSelectedTexts[i].SetActive(i != index);
        }
        if (TapActions.TryGetValue(index, out var action))
            action();
    }

    public void RefreshTabs()
    {
        foreach (var tab in FavouriteTabs)
            tab.SetParam("Count", Favourites.Count.ToString(), refresh: true);
        foreach (var tab in HistoryTabs)
            tab.SetParam("Count", History.Count.ToString(), refresh: true);
    }

    public void RefreshGroup(List<UIBookCell> bookCellList, IReadOnlyList<string>? books, string rowType)
    {
        if (books is null)
            return;
        var shown = 0;
        foreach (var code in books.Where(LobbyStories.CanShow))
            CellList.At(bookCellList, shown).InitView(code, new Dictionary<string, object>(),
                new StoryEnterAnalyticsContext(rowType, "", shown++, "", 0), EnterStorySource.page_bookvault);
        CellList.HideFrom(bookCellList, shown);
    }

    public void RefreshResumeBook()
    {
        var story = GameConfigManager.Instance.GetStoryData(History.FirstOrDefault());
        ResumeArea.SetActive(story is not null);
        if (story is null)
            return;
        ResumeStoryName = story.Code!;
        UIStoryImpressionReporter.InitReporter(ResumeBookPoster.Object, ResumeStoryName, resumeContext, EnterStorySource.page_bookvault);
        ResumeBookTitle.text = "FULLNAME_" + story.Code;
        ResumeBookChapterText.SetParam("CurChapter", LobbyStories.ChapterOf(ResumeStoryName).ToString());
        ResumeBookChapterText.SetParam("TotalChapter", story.TotalChapterCount.ToString(), refresh: true);
        ResumeBookState.text = story.Updating ? "BOOKVAULT_STATE_UPDATING" : "BOOKVAULT_STATE_FINISHED";
        ResumeBookGo.text = LobbyStories.HasMore(ResumeStoryName) ? "STORY_INFO_RESUMEBTN" : "BOOKVAULT_READ_AGAIN";
        ticketPrice?.Show(ResumeStoryName);
        posterLoader ??= new UIRecommendImageLoader(ResumeBookPoster);
        posterLoader.StoryCode = ResumeStoryName;
        posterLoader.TryDownloadSprite();
    }

    public void TryOpenStoryLauncherView() => PosterFly.Jump(ResumeStoryName, EnterStorySource.page_bookvault, resumeContext);

    public void GoOn() => PosterFly.GoOn(ResumeStoryName, EnterStorySource.page_bookvault, resumeContext);

    protected override void OnCreate()
    {
        RegisterTapAction(0, () => Show(FavouriteGroup, FavouriteCellList, Favourites, "favourite"));
        RegisterTapAction(1, () =>
        {
            LogUtil.Debug("LastStory:" + PlayerDataManager.Instance.LastStory);
            Show(HistoryGroup, HistoryCellList, History, "history");
        });
        if (Favourites.Count == 0)
            RequestManager.Instance.GetTopicsWithReaction(ECommentReaction.Like, reply =>
            {
                PlayerCommentsManager.Instance.SetMyFavoriteTopic(reply.Topics);
                if (this.Alive())
                    ToggleSort(CurIndex);
            }, null);
    }

    protected override void OnEnable()
    {
        this.Listen<TopicLikesEvent>(_ => ToggleSort(CurIndex));
        this.Listen<RefreshDiscoverPageViewEvent>(_ =>
        {
            RefreshResumeBook();
            ToggleSort(CurIndex);
        });
    }

    protected override void OnStart()
    {
        RefreshResumeBook();
        ToggleSort(1);
        ToggleSort(0);
    }

    protected override void OnLateUpdate() => posterLoader?.Display();

    /// <summary>False for a story that has been withdrawn since.</summary>
    private static bool IsThere(string? code) => GameConfigManager.Instance.GetStoryData(code) is not null;

    private void Show(SceneObject group, List<UIBookCell> cells, IReadOnlyList<string> books, string rowType)
    {
        RefreshTabs();
        RefreshGroup(cells, books, rowType);
        // What the player's choice hides is counted all the same.
        var isEmpty = !books.Any(LobbyStories.CanShow);
        FavouriteGroup.SetActive(group == FavouriteGroup && !isEmpty);
        HistoryGroup.SetActive(group == HistoryGroup && !isEmpty);
        NoBookGroup.SetActive(isEmpty);
        Layout.RebuildNow(_Content);
    }
}
