using Quorvel;

/// <summary>Lets the other options leave one after the other, then the picked one, and lets the story go on.</summary>
public abstract class UIDefaultMainChoice : UIMainChoiceBase
{
    public override void OnContinueStory(int index)
    {
        base.OnContinueStory(index);
        if (!this.Alive())
            return;
        var step = outButtonIntervalDelay + buttonMoveOutTime;
        var others = Options.Count(option => option.ChoiceLetter != Options[index].ChoiceLetter);
        RecordTween(new Sequence().AppendInterval(buttonPressWaitTime).AppendCallback(() =>
            {
                var left = 0;
                for (var i = 0; i < ButtonCount; i++)
                    if (i == index)
                        buttons[i].PlayFadeOutAnimation(Math.Max(0, lastBtnPreDelay + step * others - outButtonIntervalDelay));
                    else
                        buttons[i].PlaySlideOutAnimation(step * left++);
                TamberEventManager.Raise(new HideDiamondStatusEvent());
            })
            .AppendInterval(Math.Max(0, outChosenButtonTime + lastBtnPreDelay + step * others - outButtonIntervalDelay))
            .AppendCallback(() =>
            {
                // Closed first: the next line may be a choice that opens this view again.
                OnContinueStoryComplete();
                StoryDirector.Instance.ScriptInterpreter.EndExecute();
            }));
    }

    protected virtual void OnContinueStoryComplete() => PostClose();
}
