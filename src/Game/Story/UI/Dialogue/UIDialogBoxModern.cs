using System.Collections;

/// <summary>A box that grows and shrinks with its text.</summary>
public abstract class UIDialogBoxModern : UIDialogBox
{
    /// <summary>Seconds of the way in.</summary>
    [Field] protected float animTime;

    private SizeFitter? contentSizeFitter;

    /// <summary>The text area follows its text, but for the time in which it is moved to a new height.</summary>
    private SizeFitter ContentSizeFitter => contentSizeFitter ??= dialogText.Get<SizeFitter>()!;

    public override void Init(LineDialogue line, bool isRefresh)
    {
        if (isRefresh)
            ShowAnew();
        ContentSizeFitter.Enabled = true;
        base.Init(line, isRefresh);
        dialogText.Init(ShownPage);
    }

    public override void Open()
    {
        StartShowDialogue();
        Object.SetActive(true);
        DODelay(animTime, PostOpen);
    }

    public override void Close() => PostClose();

    public override void ChangeVerticalSize(LineDialogue line)
    {
        base.ChangeVerticalSize(line);
        Resize(SplitIntoPages(line)[0], () => Init(line, isRefresh: false));
    }

    public override void ChangeInnerVerticalSize()
    {
        ShowingDialogStringIndex++;
        Resize(ShownPage, () => InitDialog(ShownPage, isRefresh: false));
    }

    /// <summary>Taps on the last page, once it shows, do nothing.</summary>
    public void SetLockScreenWhenTypingText(bool lockOrNot) => dialogText.ShouldHaveNoReaction = lockOrNot;

    /// <summary>Sets a page without all that comes with a new line.</summary>
    protected virtual void InitDialog(string dialog, bool isRefresh)
    {
        if (isRefresh)
            ShowAnew();
        dialogText.ShouldHaveNoReaction = false;
        dialogText.Init(dialog);
    }

    /// <summary>The box keeps its size until the text is gone, then takes the one of the next text.</summary>
    private void Resize(string text, Action init)
    {
        ContentSizeFitter.Enabled = false;
        dialogText.Init(text);
        StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.NextFrame;
            RecordTween(dialogText.ChangeVerticalSize(dialogText.HeightFor(text), () =>
            {
                ContentSizeFitter.Enabled = true;
                init();
                StartShowDialogue();
            }));
        }
    }
}
