using Quorvel.Config.Remote;
using Quorvel.RedpointSystem;

namespace Quorvel.UI;

/// <summary>The stories that need no tickets for a while. A tap leads to a story's own page, once this has gone.</summary>
public sealed class UIPopKeyFree : UIOrvaneAnimView
{
    /// <summary>The first one is the template of the others.</summary>
    [Field] private List<UIKeyFreeCell> KeyFreeCells = [];

    [Field] private UITextLocalization countTimeTxt = null!;
    [Field] private SceneObject Content = null!;

    private UIKeyFreeCell? CurCell;

    /// <summary>Where it was opened.</summary>
    public EnterStorySource EnterSource { get; set; } = EnterStorySource.lobby_poster;

    private static ActivitiesManager Activities => ActivitiesManager.Instance;

    public void InitView(EnterStorySource source) => EnterSource = source;

    public override void Show()
    {
        base.Show();
        var stories = (Activities.GetKeyFreeActivityStories() ?? []).FindAll(LobbyStories.CanShow);
        for (var i = 0; i < stories.Count; i++)
        {
            var cell = CellList.At(KeyFreeCells, i);
            cell.button.Clicked.RemoveAllListeners();
            cell.button.Clicked.AddListener(() => OnBook(cell));
            cell.InitView(stories[i], new StoryEnterAnalyticsContext("keyfree", "", i, "", 0), EnterSource);
        }
        CellList.HideFrom(KeyFreeCells, stories.Count);
        RecordTween(Tweens.Call(0.1f, () => Layout.RebuildNow(Content)));
        StartRoutine(Countdown.Run(static () => Activities.GetKeyFreeLeftTime(), () => Activities.SetKeyFreeLeftDayString(countTimeTxt, false), Close));
        Activities.IsKeyFreeeClick = true;
        RedpointManager.Instance.TriggerRedpoint(RedpointEventType.KeyFree);
    }

    public void OnBook(UIKeyFreeCell cell)
    {
        CurCell = cell;
        Close();
    }

    public override void PostClose()
    {
        // While its cover still has a place.
        CurCell?.TryOpenStoryLauncherView();
        CurCell = null;
        base.PostClose();
    }

    protected override void OnEnable() => this.Listen<KeyFreeOpenOrCloseEvent>(OnActivity);

    private void OnActivity(KeyFreeOpenOrCloseEvent _) => Close();
}

/// <summary>One of these stories.</summary>
public sealed class UIKeyFreeCell : Component
{
    [Field] private Image bookPost = null!;
    [Field] private UITextLocalization nameTxt = null!, tagTxt = null!;
    [Field] public Button button = null!;

    /// <summary>Of the cover's flight, in seconds.</summary>
    [Field] private float flyDuration = 0.32f, flyOverWaitTime = 0.1f;

    [Field] private Curve? flyCurve;

    private UIBookImageLoader? loader;
    private string storyCode = "";
    private StoryEnterAnalyticsContext EnterAnalyticsContext = StoryEnterAnalyticsContext.Empty;
    private EnterStorySource EnterSource;

    public void InitView(string code, StoryEnterAnalyticsContext? context, EnterStorySource source)
    {
        (storyCode, EnterAnalyticsContext, EnterSource) = (code, context ?? StoryEnterAnalyticsContext.Empty, source);
        if (GameConfigManager.Instance.GetStoryData(code) is not { } story)
            return;
        Object.Name = code;
        UIStoryImpressionReporter.InitReporter(Object, code, context, source);
        nameTxt.text = "FULLNAME_" + story.Code;
        tagTxt.text = story.Tags is [{ } tag, ..] ? "Tag_" + tag : "";
        loader = new UIBookImageLoader(bookPost) { StoryCode = code };
        loader.TryDownloadSprite();
    }

    public void TryOpenStoryLauncherView() => PosterFly.Begin(storyCode, ShowBookPosterFlyAnim);

    public Sequence? ShowBookPosterFlyAnim() => PosterFly.Fly(this, bookPost, storyCode, EnterSource, EnterAnalyticsContext, flyDuration, flyCurve, flyOverWaitTime);

    protected override void OnLateUpdate() => loader?.Display();
}
