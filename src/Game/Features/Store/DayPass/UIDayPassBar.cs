using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The free day pass that runs, on the Me page: its story, how long it lasts, and the way to the story.</summary>
public sealed class UIDayPassBar : Component
{
    private static readonly StoryEnterAnalyticsContext context = new("daypass_card", "", 0, "", 0);

    [Field] private SceneObject DayPassBg = null!;
    [Field] private UITextLocalization DayPassName = null!;
    [Field] private Label DayPassTime = null!;

    private string storyCode = "";

    public void Show()
    {
        DayPassBg.SetActive(true);
        Object.SetActive(true);
        Init();
    }

    public void Hide()
    {
        StopAllRoutines();
        DayPassBg.SetActive(false);
        Object.SetActive(false);
    }

    public void OnButton()
    {
        if (PlayerDataManager.Instance.GetFreeDayPassCardStory() is { } story)
            PosterFly.Jump(story, EnterStorySource.me_day_pass, context);
        else
            LogUtil.Error("[page me]No Free DayPass!");
    }

    private void Init()
    {
        storyCode = PlayerDataManager.Instance.GetFreeDayPassCardStory() ?? "";
        if (storyCode.Length == 0)
            return;
        DayPassName.text = "FULLNAME_" + storyCode;
        UIStoryImpressionReporter.InitReporter(Object, storyCode, context, EnterStorySource.me_day_pass);
        StopAllRoutines();
        if (Object.ActiveInHierarchy)
            StartRoutine(Countdown.Run(() => PlayerDataManager.Instance.GetFinishTime(storyCode), ShowTime, Hide));
    }

    private void ShowTime() => DayPassTime.Text = ActivitiesManager.Clock(PlayerDataManager.Instance.GetFinishTime(storyCode));
}
