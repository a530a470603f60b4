/// <summary>
/// The answers on a telephone. What was picked is written while the panel still slides away. The prompt isn't shown: it is the reader's own thought.
/// </summary>
public abstract class UIPhoneChoice : UIMainChoiceBase
{
    private Func<Tween>? outAnim;

    public float Height
    {
        get
        {
            Layout.RebuildNow(Object.Box);
            return Layout.PreferredHeight(Object.Box);
        }
    }

    /// <param name="play">The panel's way out, for when the reader has picked.</param>
    public void SetOutAnim(Func<Tween> play) => outAnim = play;

    public override void Init(LineGroupChoice lgc)
    {
        base.Init(lgc);
        FitButtons(Object);
    }

    public override void OnContinueStory(int index)
    {
        base.OnContinueStory(index);
        outAnim?.Invoke();
        DODelay(buttonPressWaitTime, () =>
        {
            // Closed first: the next line may be a choice that opens this panel again.
            PostClose();
            StoryDirector.Instance.ScriptInterpreter.EndExecute();
        });
    }
}

public sealed class UIPhoneChatMainChoice : UIPhoneChoice;

public sealed class UIPhoneSocialPlatformChoice : UIPhoneChoice;
