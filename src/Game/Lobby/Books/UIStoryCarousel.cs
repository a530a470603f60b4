using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;

namespace Quorvel.UI;

/// <summary>Pages that follow the finger, come round again after the last, and turn by themselves.</summary>
public sealed class UIPackagePageView : Component, IPointerBeginDrag, IPointerDrag, IPointerEndDrag
{
    [Field] private float autoPlayTime = 5, turnSeconds = 0.4f;

    /// <summary>The part of a page that a drag must cover to turn it.</summary>
    [Field] private float threshold = 0.15f;

    private readonly List<SceneObject> pages = [];
    private Tween? turning;
    private float shift, rested;
    private bool isDragging, isForParent;

    /// <summary>Gets the drags across the pages.</summary>
    public ScrollView? ParentScroll { get; set; }

    public int PageIndex { get; private set; }

    private float PageWidth => Object.Box.Width;

    public void Clear()
    {
        turning?.Kill();
        pages.Clear();
        (PageIndex, shift, isDragging) = (0, 0, false);
    }

    public void SetItem(SceneObject page) => pages.Add(page);

    public void InitPages() => Place();

    public void RefreshAutoAnim() => rested = 0;

    public void OnBeginDrag(PointerEvent pointer)
    {
        var way = pointer.Position - pointer.PressPosition;
        isForParent = Math.Abs(way.Y) > Math.Abs(way.X) || pages.Count < 2;
        if (isForParent)
            ParentScroll?.OnBeginDrag(pointer);
        else
        {
            turning?.Kill();
            isDragging = true;
        }
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (isForParent)
            ParentScroll?.OnDrag(pointer);
        else
        {
            shift += pointer.Delta.X / (Object.GetInParents<Canvas>()?.Outermost.ScaleFactor ?? 1);
            Place();
        }
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (isForParent)
        {
            ParentScroll?.OnEndDrag(pointer);
            return;
        }
        isDragging = false;
        Turn(Math.Abs(shift) < PageWidth * threshold ? 0 : shift < 0 ? 1 : -1);
    }

    protected override void OnUpdate()
    {
        if (pages.Count < 2 || isDragging || turning is { IsActive: true } || (rested += Time.Delta) < autoPlayTime)
            return;
        Turn(1);
    }

    private void Turn(int step)
    {
        rested = 0;
        if (pages.Count == 0)
            return;
        PageIndex = ((PageIndex + step) % pages.Count + pages.Count) % pages.Count;
        shift += step * PageWidth;
        turning?.Kill();
        turning = Tween.Float(() => shift, value =>
        {
            shift = value;
            Place();
        }, 0, turnSeconds).Ease(Ease.OutCubic).OwnedBy(this);
    }

    private void Place()
    {
        for (var i = 0; i < pages.Count; i++)
        {
            // The neighbours on both sides, whichever way round is shorter.
            var place = i - PageIndex;
            if (place > pages.Count / 2f || (place * 2 == pages.Count && shift > 0))
                place -= pages.Count;
            else if (place < -pages.Count / 2f || (place * -2 == pages.Count && shift < 0))
                place += pages.Count;
            var x = place * PageWidth + shift;
            pages[i].SetActive(Math.Abs(x) < PageWidth);
            pages[i].Box.AnchoredPosition = pages[i].Box.AnchoredPosition with { X = x };
        }
    }
}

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
        storyCodes = [.. codeList.Where(LobbyStories.CanShow)];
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
        scrollView.RefreshAutoAnim();
        scrollView.ParentScroll = parentScroll;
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
        if (curStoryCode.Length == 0)
            return;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        PosterFly.Jump(curStoryCode, EnterStorySource.page_discover, new StoryEnterAnalyticsContext("carousel", "", scrollView.PageIndex, discoverRowIndex, ""));
    }

    protected override void OnCreate()
    {
        button.Clicked.AddListener(TryOpenStoryLauncherView);
        if (ScreenUtil.isPad())
            Object.Box.Height = padHeight;
    }

    protected override void OnDestroy() => button.Clicked.RemoveAllListeners();

    protected override void OnUpdate()
    {
        if (scrollView.PageIndex >= storyCodes.Count)
            return;
        if (curStoryCode != storyCodes[scrollView.PageIndex])
        {
            curStoryCode = storyCodes[scrollView.PageIndex];
            carouselIndicatorGroup.SetDotsIndex(scrollView.PageIndex);
        }
        ReportImpression();
    }

    private static UIStoryCarouselCell? GetTemplate() =>
        ResourcesAsset.Load<SceneObject>($"UI/{UIStyleManager.Instance.GetUIFolderName("UIStoryCarouselCell")}/Prefab/UIStoryCarouselCell{(ScreenUtil.isPad() ? "Pad" : "")}")?.Get<UIStoryCarouselCell>();

    private void ReportImpression()
    {
        var page = scrollView.PageIndex;
        if ((handled.Page == page && handled.Story == curStoryCode && handled.Session.Length > 0 && handled.Session == DiscoverSessionManager.CurrentSessionId)
            || !DiscoverSessionManager.CanReportStoryImpressionForRowType("carousel") || !UIStoryImpressionReporter.IsVisibleEnough(Get<UIRect>()))
            return;
        var session = DiscoverSessionManager.StartSessionIfNeeded();
        handled = (session, page, curStoryCode);
        if (StoryImpressionDeduplicator.TryMarkReported(session, EnterStorySource.page_discover, "carousel", "", curStoryCode, page))
            AnalyticsUtility.StoryImpression(curStoryCode, EnterStorySource.page_discover, new StoryEnterAnalyticsContext("carousel", "", page, discoverRowIndex, session));
    }
}

public sealed class UIStoryCarouselCell : Component
{
    [Field] private Image _bookPost = null!;
    [Field] private UITextLocalization? nameTxt;

    public void Init(string code)
    {
        Object.Name = code;
        if (nameTxt.Alive())
            nameTxt.text = "FULLNAME_" + code;
        if (ResourcesWrapper.LoadStoryCarouselCard(code, fallbackDefault: false) is { } card)
            _bookPost.Sprite = card;
    }
}
