using System.Collections;
using Quorvel.CoreUtil;

/// <summary>The time on a telephone of the stories: that of the place, or the reader's own where the place names none.</summary>
public sealed class UIPhoneClock : Component
{
    [Field] private Label Hour = null!;

    protected override void OnEnable() => StartRoutine(Run());

    private IEnumerator Run()
    {
        while (true)
        {
            Hour.Text = StoryDisplayManager.Instance.BGManager.HourHere ?? TimeUtil.Now.ToString("H:mm");
            yield return Wait.Seconds(60 - TimeUtil.Now.Second);
        }
    }
}
