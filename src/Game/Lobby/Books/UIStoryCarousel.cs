using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The stories that the lobby opens with, one at a time.</summary>
public sealed class UIStoryCarousel : Component
{
    [Field] private Button button = null!;
    [Field] private SceneObject posterRoot = null!;
    [Field] private float padHeight = 640;
    [Field] private UIPackagePageView scrollView = null!;
    [Field] private UICarouselIndicatorGroup carouselIndicatorGroup = null!;
    [Field] private ScrollView? parentScroll;

    /// <summary>By story, kept for the next list.</summary>
    private readonly Dictionary<string, UIStoryCarouselCell> PosterList = [];

    private List<string> storyCodes = [];
    private (string Session, int Page, string Story) handled = ("", -1, "");

    public int Count { get; private set; }

    public string curStoryCode { get; private set; } = "";

    public int discoverRowIndex { get; set; }

    public void SetDiscoverRowIndex(int rowIndex) => discoverRowIndex = rowIndex;

    public void InitStories(List<string> codeList)
    {
        Clear();
        storyCodes = [.. codeList.Where(LobbyStories.CanShow).Distinct()];
        if (GetTemplate() is not { } template)
        {
            LogUtil.Error("Load UIStoryCarouselCell template Failed!");
            return;
        }
        foreach (var code in storyCodes)
        {
            if (!PosterList.TryGetValue(code, out var cell))
            {
                PosterList[code] = cell = template.Instantiate(posterRoot);
                cell.Init(code);
            }
            cell.Object.SetActive(true);
            scrollView.SetItem(cell.Object);
            Count++;
        }
        carouselIndicatorGroup.InitDots(Count, 0);
        Object.SetActive(Count > 0);
        scrollView.InitPages();
        scrollView.SetParentScroll(parentScroll);
    }

    /// <summary>The player may stand elsewhere in a story now: the way into it says so.</summary>
    public void RefreshWays()
    {
        // With the copies that stand at the ends.
        foreach (var cell in Object.GetAllInChildren<UIStoryCarouselCell>(includeInactive: true))
            cell.RefreshWay();
    }

    public void HideStory() => Object.SetActive(false);

    public void ShowStory() => Object.SetActive(true);

    public void Clear()
    {
        scrollView.Clear();
        foreach (var cell in PosterList.Values)
            cell.Object.SetActive(false);
        Count = 0;
    }

    public void TryOpenStoryLauncherView()
    {
        if (curStoryCode.Length > 0)
            ShowBookPosterFlyAnim();
    }

    /// <summary>The cell's picture is as wide as the screen already and has no way to fly.</summary>
    public void ShowBookPosterFlyAnim() =>
        PosterFly.Jump(curStoryCode, EnterStorySource.page_discover, new StoryEnterAnalyticsContext("carousel", "", scrollView.PagePointer, "", discoverRowIndex));

    protected override void OnCreate()
    {
        button.Clicked.AddListener(TryOpenStoryLauncherView);
        if (ScreenUtil.isPad())
            Object.Box.Height = padHeight;
    }

    protected override void OnDestroy() => button.Clicked.RemoveAllListeners();

    protected override void OnUpdate()
    {
        // The reader's own story stands first: it is still there when the day's gifts have been taken.
        scrollView.IsCovered = WindowManager.Instance?.OpeningWindow is not null;
        if (scrollView.PagePointer >= storyCodes.Count)
            return;
        if (curStoryCode != storyCodes[scrollView.PagePointer])
        {
            curStoryCode = storyCodes[scrollView.PagePointer];
            carouselIndicatorGroup.SetDotsIndex(scrollView.PagePointer);
        }
        ReportImpression();
    }

    private static UIStoryCarouselCell? GetTemplate()
    {
        var folder = UIStyleManager.Instance.GetUIFolderName("UIStoryCarouselCell");
        var name = ScreenUtil.isPad() ? "UIStoryCarouselCellPad" : "UIStoryCarouselCell";
        return ResourcesAsset.Load<SceneObject>($"UI/{folder}/Prefab/{name}")?.Get<UIStoryCarouselCell>();
    }

    private void ReportImpression()
    {
        var page = scrollView.PagePointer;
        if ((handled.Page == page && handled.Story == curStoryCode && handled.Session.Length > 0 && handled.Session == DiscoverSessionManager.CurrentSessionId)
            || !DiscoverSessionManager.CanReportStoryImpressionForRowType("carousel") || !UIStoryImpressionReporter.IsVisibleEnough(Get<UIRect>()))
            return;
        var session = DiscoverSessionManager.StartSessionIfNeeded();
        handled = (session, page, curStoryCode);
        if (StoryImpressionDeduplicator.TryMarkReported(session, EnterStorySource.page_discover, "carousel", "", curStoryCode, page))
            AnalyticsUtility.StoryImpression(curStoryCode, EnterStorySource.page_discover,
                new StoryEnterAnalyticsContext("carousel", "", page, session, discoverRowIndex));
    }
}

public sealed class UIStoryCarouselCell : Component
{
    [Field] private Image _bookPost = null!;
    [Field] private UITextLocalization? nameTxt, goTxt;

    /// <summary>Only for a story that the player has begun; else a tap on it is one on the picture.</summary>
    [Field] private Button? btnGo;

    [Field] private TicketPrice? ticketPrice;

    public void Init(string code)
    {
        Object.Name = code;
        RefreshWay();
        if (nameTxt.Alive())
            nameTxt.text = "FULLNAME_" + code;
        if (ResourcesWrapper.LoadStoryCarouselCard(code, fallbackDefault: false) is { } card)
            _bookPost.Sprite = card;
    }

    public void RefreshWay()
    {
        if (!btnGo.Alive() || !goTxt.Alive())
            return;
        btnGo.Enabled = PlayerDataManager.Instance.HasReadStory(Object.Name);
        ticketPrice?.Show(Object.Name);
        goTxt.text = !btnGo.Enabled ? "STORY_INFO_PLAYBTN" : LobbyStories.HasMore(Object.Name) ? "STORY_INFO_RESUMEBTN" : "BOOKVAULT_READ_AGAIN";
    }

    public void GoOn() => PosterFly.GoOn(Object.Name, EnterStorySource.page_discover, new StoryEnterAnalyticsContext("carousel", "", 0, "", 0));
}
