namespace Quorvel.UI;

/// <summary>Tells of a day pass that the player got for nothing. Its button leads to the story.</summary>
public sealed class UIPopFreeDayPassCard : UIOrvaneAnimView
{
    private static readonly StoryEnterAnalyticsContext context = new("daypass_card", "", 0, "", 0);

    [Field] private Image CardImage = null!;
    [Field] private UITextLocalization storyTxt = null!;
    [Field] private float flyDuration = 0.2f, flyOverWaitTime = 0.02f;
    [Field] private Curve? flyCurve;

    private UIBookImageLoader? imageLoader;
    private string StoryCode = "";

    public void Init(string storyCode)
    {
        StoryCode = storyCode;
        storyTxt.SetParam("StoryName", "FULLNAME_" + storyCode, UITextLocalization.EParamKeyType.NonStory, refresh: true);
        UIStoryImpressionReporter.InitReporter(CardImage.Object, storyCode, context, EnterStorySource.free_day_pass);
        imageLoader = new UIBookImageLoader(CardImage) { StoryCode = storyCode };
        imageLoader.TryDownloadSprite();
    }

    public void OnOK()
    {
        if (PosterFly.Begin(StoryCode, ShowBookPosterFlyAnim))
            Close();
    }

    public Sequence? ShowBookPosterFlyAnim() =>
        PosterFly.Fly(this, CardImage, StoryCode, EnterStorySource.free_day_pass, context, flyDuration, flyCurve, flyOverWaitTime);

    protected override void OnLateUpdate() => imageLoader?.Display();
}
