using System.Collections;
using Quorvel.CoreUtil;

/// <summary>The time on a telephone of the stories: the reader's own.</summary>
public sealed class UIPhoneClock : Component
{
    [Field] private Label Hour = null!;

    protected override void OnEnable() => StartRoutine(Run());

    private IEnumerator Run()
    {
        while (true)
        {
            Hour.Text = TimeUtil.Now.ToString("H:mm");
            yield return Wait.Seconds(60 - TimeUtil.Now.Second);
        }
    }
}
