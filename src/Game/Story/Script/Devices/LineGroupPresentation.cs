/// <summary>
/// A block whose lines are read inside a presentation of their own: a chat, a call, a letter. In a replay the interpreter learns of its
/// beginning and its end; the one still open at the end of the replay is shown again at once.
/// </summary>
public abstract class LineGroupPresentation(LineComponent? parent) : LineGroup(parent)
{
    /// <summary>The lines begin when the presentation is in place.</summary>
    public override void Execute() => Open(IfStillHere(base.Execute));

    /// <summary>The block ends when the presentation is closed.</summary>
    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        Close(EndExecute);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EmptyStage();
        screen.TurnToMiddle();
        screen.Open(this, OwnView.Mode);
    }

    public override void CloseOnScreen(FastCompleteResourceCache screen) => screen.Close(this);

    /// <summary>Speakers whom the others only hear, or see in a picture, don't come on stage.</summary>
    public virtual bool BringsOnStage(LineDialogue speaker) => false;

    protected abstract void Open(Action onOpen);

    protected virtual void Close(Action onClosed)
    {
        DisplayManager.MakeContextTransitionToDefault();
        onClosed();
    }
}
