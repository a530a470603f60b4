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
        PreChangeVerticalSize();
    }

    public override void ChangeInnerVerticalSize()
    {
        ShowingDialogStringIndex++;
        PreChangeInnerVerticalSize();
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

    // A new line, and below a further page of it: on the way to their height, and there.

    protected virtual void PreChangeVerticalSize() => Resize(SplitIntoPages(lineDialogue)[0], PostChangeVerticalSize);

    protected virtual void PostChangeVerticalSize()
    {
        Init(lineDialogue, isRefresh: false);
        StartShowDialogue();
    }

    protected virtual void PreChangeInnerVerticalSize() => Resize(ShownPage, PostChangeInnerVerticalSize);

    protected virtual void PostChangeInnerVerticalSize()
    {
        InitDialog(ShownPage, isRefresh: false);
        StartShowDialogue();
    }

    /// <summary>The box keeps its size until the text is gone, then takes the one of the next text.</summary>
    private void Resize(string text, Action onResized)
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
                onResized();
            }));
        }
    }
}
