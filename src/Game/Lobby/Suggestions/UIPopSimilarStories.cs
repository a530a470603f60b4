using Quorvel.Config.Remote;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>Recommends stories like the one just read, one at a time. A tap leads to the story's own page, which opens above.</summary>
public class UIPopSimilarStories : UIOrvaneAnimView
{
    [Field] private Image cardImage = null!;
    [Field] private UITextLocalization bookNameTxt = null!, tagsTxt = null!, descTxt = null!;
    [Field] private SceneObject tagsNode = null!;
    [Field] private int maxTagCount = 3;
    [Field] private Button btnPrevious = null!, btnNext = null!, btnCancel = null!, btnBook = null!;
    [Field] private float flyDuration = 0.2f, flyOverWaitTime = 0.02f;
    [Field] private Curve? flyCurve;

    private UIBookImageLoader? _imageLoader;
    private IReadOnlyList<string> storyCodes = [];
    private Action? onCancel;
    private bool isCancel;

    /// <summary>What the suggestions are for.</summary>
    protected string triggerStory { get; private set; } = "";

    protected int curIndex { get; private set; }

    /// <summary>Only so many can be paged through.</summary>
    protected virtual int DisplayCount => DataEntityManager.Instance.SimilarStoriesDisplayCount;

    /// <summary>As analytics know it.</summary>
    protected virtual int RecommendType => 2;

    private string Shown => storyCodes[curIndex];

    private UIBookImageLoader ImageLoader => _imageLoader ??= new UIBookImageLoader(cardImage);

    /// <param name="cancelAction">The reader wants none of them.</param>
    public void InitView(string storyCode, IReadOnlyList<string> stories, Action? cancelAction)
    {
        (triggerStory, storyCodes, onCancel, curIndex) = (storyCode, stories, cancelAction, 0);
        ShowStory();
        AnalyticsUtility.Recommend(triggerStory, "", RecommendType, storyCodes, DisplayCount);
    }

    public override void Open()
    {
        if (BaseOrvaneScene.CurrentSceneType == ESceneType.Story)
            LoginTimeManager.Instance.WindowsOnTheWay++;
        OpenWith(WindowManager.Instance, overlap: true);
    }

    public override void PostClose()
    {
        base.PostClose();
        if (isCancel)
            onCancel?.Invoke();
        isCancel = false;
    }

    public override bool CanEscape => true;

    public override void OnEscape() => OnCancelClicked();

    public void OnShowPreviousStory() => Turn(-1);

    public void OnShowNextStory() => Turn(1);

    public void OnCancelClicked()
    {
        isCancel = true;
        Close();
    }

    public void OnShowStoryLauncher()
    {
        PosterFly.Begin(Shown, ShowBookPosterFlyAnim);
        AnalyticsUtility.Recommend(triggerStory, Shown, RecommendType, storyCodes, DisplayCount);
    }

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, cardImage, Shown, GetSource(), GetStoryImpressionContext(), flyDuration, flyCurve, flyOverWaitTime);

    protected virtual EnterStorySource GetSource() => EnterStorySource.recommend_similar;

    protected virtual StoryEnterAnalyticsContext GetStoryImpressionContext() => new("complete_story_pop", triggerStory, curIndex, "", 0);

    protected override void OnEnable()
    {
        btnPrevious.Clicked.AddListener(OnShowPreviousStory);
        btnNext.Clicked.AddListener(OnShowNextStory);
        btnCancel.Clicked.AddListener(OnCancelClicked);
        btnBook.Clicked.AddListener(OnShowStoryLauncher);
        this.Listen<OnSceneLoadingEvent>(OnSceneLoading);
    }

    protected override void OnDisable()
    {
        foreach (var button in (Button[])[btnPrevious, btnNext, btnCancel, btnBook])
            button.Clicked.RemoveAllListeners();
    }

    protected override void OnUpdate()
    {
        if (Input.WasPressed(Key.Left))
            Focus.Press(btnPrevious);
        else if (Input.WasPressed(Key.Right))
            Focus.Press(btnNext);
    }

    protected override void OnLateUpdate() => ImageLoader.Display();

    private void Turn(int step)
    {
        curIndex = Math.Clamp(curIndex + step, 0, Math.Max(0, Math.Min(storyCodes.Count, DisplayCount) - 1));
        ShowStory();
    }

    private void ShowStory()
    {
        btnPrevious.Object.SetActive(curIndex > 0);
        btnNext.Object.SetActive(curIndex < Math.Min(storyCodes.Count, DisplayCount) - 1);
        ImageLoader.StoryCode = Shown;
        ImageLoader.TryDownloadSprite();
        bookNameTxt.text = "FULLNAME_" + Shown;
        descTxt.text = "DESC_" + Shown;
        UICategoryBookCell.ShowTags(tagsTxt, [.. (GameConfigManager.Instance.GetStoryData(Shown)?.Tags ?? []).Take(maxTagCount)], "/", nameof(UIPopSimilarStories));
        Layout.RebuildNow(tagsNode);
        UIStoryImpressionReporter.InitReporter(cardImage.Object, Shown, GetStoryImpressionContext(), GetSource());
    }

    /// <summary>One of them was entered.</summary>
    private void OnSceneLoading(OnSceneLoadingEvent _) => Close();
}

/// <summary>Recommends something quite different to a reader who has left a new story early.</summary>
public sealed class UIPopDissimilarStories : UIPopSimilarStories
{
    protected override int DisplayCount => DataEntityManager.Instance.DissimilarStoriesDisplayCount;

    protected override int RecommendType => 1;

    protected override EnterStorySource GetSource() => EnterStorySource.recommend_diff;

    protected override StoryEnterAnalyticsContext GetStoryImpressionContext() => new("exit_story_pop", triggerStory, curIndex, "", 0);
}
