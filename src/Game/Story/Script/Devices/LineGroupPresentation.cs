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

    public override void FastComplete()
    {
        Interpreter.CacheResourceLine(this);
        base.FastComplete();
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        Interpreter.CacheResourceLine(this);
        base.FastCompleteWithOption(param);
    }

    public override bool FastPreExitGroup()
    {
        Interpreter.CacheResourceLine(this);
        return true;
    }

    protected abstract void Open(Action onOpen);

    protected virtual void Close(Action onClosed)
    {
        DisplayManager.MakeContextTransitionToDefault();
        onClosed();
    }
}
