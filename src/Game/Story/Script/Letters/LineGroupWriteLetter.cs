/// <summary>"*StartWriteLetter" to "*EndWriteLetter": a letter that grows while the reader watches.</summary>
public sealed class LineGroupWriteLetter(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupWriteLetter;

    public override void PrepareResource()
    {
        if (!DisplayManager.IsContextTransitionSame(typeof(StoryUIContextWriteLetter)))
            DisplayManager.InstantDisplayWriteLetter(this);
    }

    public override bool BringsOnStage(LineDialogue speaker) => true;

    protected override void Open(Action onOpen) => DisplayManager.DisplayWriteLetter(this, onOpen);

    /// <summary>The paper goes first, then the presentation.</summary>
    protected override void Close(Action onClosed) => DisplayManager.UIManager.EndWriteLetter(() => DisplayManager.EndLetter(onClosed));
}
