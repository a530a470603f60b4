/// <summary>
/// A node of a compiled chapter: a statement (<see cref="Line"/>) or a block (<see cref="LineGroup"/>). The interpreter calls
/// <see cref="OnExit"/> of the node before, then <see cref="OnEnter"/> and <see cref="Execute"/>; whatever the node does, it ends
/// its run with exactly one <see cref="EndExecute"/>, at once or later. In a silent replay it calls <see cref="FastComplete"/>
/// instead and goes on by itself.
/// </summary>
public abstract class LineComponent
{
    /// <summary>The line of the script on which the node starts, counted from 1.</summary>
    public int TextLineCount { get; set; }

    /// <summary>Where it starts in that line, counted from 1.</summary>
    public int TextColumn { get; set; } = 1;

    public virtual string Text { get; set; } = "";

    /// <summary>Null outside any block.</summary>
    public LineGroup? Parent { get; set; }

    public abstract LineType Type { get; }

    /// <summary>For writers alone.</summary>
    public bool IsRemark => Type is LineType.SingleComment or LineType.GroupMultiComments;

    protected static StoryDirector Director => StoryDirector.Instance;

    protected static ScriptInterpreter Interpreter => Director.ScriptInterpreter;

    protected static StoryDisplayManager DisplayManager => StoryDisplayManager.Instance;

    /// <summary>As an author writes it. A block answers its class name.</summary>
    public override string ToString() => GetType().Name;

    /// <summary>Leaves behind what the node would have left when read: no display, no waiting, no <see cref="EndExecute"/>.</summary>
    public abstract void FastComplete();

    /// <summary>Tells a replay what the node leaves on screen, and what it takes away from there. Asked before <see cref="FastComplete"/>.</summary>
    public abstract void LeaveOnScreen(FastCompleteResourceCache screen);

    public abstract void Execute();

    public virtual void StopExecute() { }

    /// <summary>Shows the end state at once, when a replay ends. Only for nodes that are kept in <see cref="LeaveOnScreen"/>.</summary>
    public virtual void PrepareResource() { }

    public virtual void OnEnter() => DisplayManager.ClearTapAction();

    public virtual void OnExit() { }

    /// <summary>Ends the run of this node. Comes too late once the reader has moved on or left the chapter: nothing happens then.</summary>
    public void EndExecute()
    {
        if (Interpreter.CurLineComp == this)
            Interpreter.EndExecute();
    }

    /// <summary>For displays that tell when they are done: goes on only if the reader is still at this node then.</summary>
    protected Action IfStillHere(Action goOn) => () =>
    {
        if (Interpreter.CurLineComp == this)
            goOn();
    };
}
