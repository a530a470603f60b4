using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The lobby's tile of a story: cover, title, first tag. A tap lets the cover grow into the story's own page.</summary>
public class UIBookCell : Component
{
    private const string TextId = "Tag_";

    [Field] protected Image bookPost = null!;
    [Field] protected SceneObject? textGroup;
    [Field] protected UITextLocalization nameTxt = null!;
    [Field] protected UITextLocalization? tagTxt;
    [Field] protected Button button = null!;
    [Field] protected float flyDuration = 0.32f, flyOverWaitTime = 0.1f;
    [Field] protected Curve? flyCurve;
    [Field] protected UIBookCellLanguageTagGroup? LanguageTagGroup;

    private UIBookImageLoader? _imageLoader;

    public string storyCode { get; private set; } = "";

    public StoryEnterAnalyticsContext EnterAnalyticsContext { get; private set; } = StoryEnterAnalyticsContext.Empty;

    public EnterStorySource EnterSource { get; private set; } = EnterStorySource.lobby_poster;

    public UIBookImageLoader ImageLoader => _imageLoader ??= new UIBookImageLoader(bookPost);

    /// <param name="param">What only some kinds of cells show.</param>
    public virtual void InitView(string code, IReadOnlyDictionary<string, object> param, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        (storyCode, EnterAnalyticsContext, EnterSource) = (code, analyticsContext ?? StoryEnterAnalyticsContext.Empty, source);
        ImageLoader.StoryCode = code;
        if (GameConfigManager.Instance.GetStoryData(code) is not { } story)
            return;
        Object.Name = code;
        UIStoryImpressionReporter.InitReporter(Object, code, EnterAnalyticsContext, source);
        nameTxt.text = "FULLNAME_" + story.Code;
        if (tagTxt.Alive())
            tagTxt.text = story.Tags is [{ Length: > 0 } tag, ..] ? TextId + tag : "";
        InitLanguageTagGroup();
        ImageLoader.TryDownloadSprite();
    }

    public void TryOpenStoryLauncherView() => PosterFly.Begin(storyCode, ShowBookPosterFlyAnim);

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, bookPost, storyCode, EnterSource, EnterAnalyticsContext, flyDuration, flyCurve, flyOverWaitTime);

    /// <summary>Tells readers of another language which one the story is in.</summary>
    public void InitLanguageTagGroup()
    {
        if (!LanguageTagGroup.Alive())
            return;
        var languages = GameConfigManager.Instance.GetChapterSupportLanguageCodes(storyCode, PlayerDataManager.Instance.GetStoryBrief(storyCode)?.CurChapterIndex ?? 1);
        var own = DataEntityManager.Instance.LanguageCode;
        LanguageTagGroup.ShowTag(languages.Contains(own) ? own
            : languages is [var first, ..] ? first
            : ELanguageCode.Unknown);
    }

    protected override void OnEnable() => button.Clicked.AddListener(TryOpenStoryLauncherView);

    protected override void OnDisable() => button.Clicked.RemoveAllListeners();

    protected override void OnLateUpdate() => ImageLoader.Display();
}

/// <summary>A cell that also tells at which chapter the player is.</summary>
public sealed class UIBookCellProgress : UIBookCell
{
    [Field] private ChapterSteps progressBar = null!;

    public override void InitView(string code, IReadOnlyDictionary<string, object> param, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        base.InitView(code, param, analyticsContext, source);
        ShowProgress();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<RefreshDiscoverPageViewEvent>(_ => ShowProgress());
    }

    private void ShowProgress()
    {
        var isBegun = PlayerDataManager.Instance.HasReadStory(storyCode);
        progressBar.Object.SetActive(isBegun);
        if (isBegun)
            progressBar.Show(storyCode);
    }
}

public sealed class UIBookCellTag : UIBookCell
{
    [Field] private SceneObject? tagObj;

    public override void InitView(string code, IReadOnlyDictionary<string, object> param, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        base.InitView(code, param, analyticsContext, source);
        tagObj?.SetActive(false);
    }
}

/// <summary>A cell that also tells the day on which new chapters come.</summary>
public sealed class UIBookCellWeekly : UIBookCell
{
    public const string DayOfWeek = "DayOfWeek";

    [Field] private UITextLocalization tagText = null!;

    public override void InitView(string code, IReadOnlyDictionary<string, object> param, StoryEnterAnalyticsContext? analyticsContext, EnterStorySource source)
    {
        base.InitView(code, param, analyticsContext, source);
        if (param.TryGetValue(DayOfWeek, out var day) && GameConfigManager.Instance.IsStacking(code))
            tagText.text = "DAY_OF_WEEK_" + day.ToString()!.ToUpperInvariant();
    }
}

/// <summary>Says in which language a story is.</summary>
public sealed class UIBookCellLanguageTagGroup : Component
{
    [Field] private List<LanguageTag> LanguageTagList = [];

    public void ShowTag(ELanguageCode languageCode)
    {
        ClearTags();
        LanguageTagList.Find(tag => tag.LanguageCode == languageCode)?.Tag?.SetActive(true);
    }

    public void ClearTags()
    {
        foreach (var tag in LanguageTagList)
            tag.Tag?.SetActive(false);
    }

    public sealed class LanguageTag
    {
        [Field] public ELanguageCode LanguageCode;
        [Field] public SceneObject? Tag;
    }
}

/// <summary>Stands where a list has nothing to show.</summary>
public sealed class UIBookEmptyCell : Component
{
    public void InitView() => Object.SetActive(true);

    public void CloseCell() => Object.SetActive(false);
}
