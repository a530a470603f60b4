/// <summary>A block with the nodes between its first and its last statement.</summary>
public abstract class LineGroup : LineComponent
{
    private readonly LineComponent? opening;
    private List<LineComponent>? lineChildrenLogic;
    private string? text;

    /// <param name="parent">The statement that opens the block; null for blocks that the compiler makes itself.</param>
    protected LineGroup(LineComponent? parent)
    {
        opening = parent;
        if (parent is not null)
            (TextLineCount, TextColumn) = (parent.TextLineCount, parent.TextColumn);
    }

    /// <summary>The text of the statement that opens the block. It is translated only when somebody asks.</summary>
    public override string Text
    {
        get => text ??= opening?.Text ?? "";
        set => text = value;
    }

    /// <summary>The statement that opens the block, as its writer knows it; else what the block is.</summary>
    internal string Beginning => (opening ?? this).ToString();

    /// <summary>Whether the statement is of the kind that opens this block.</summary>
    internal bool BeginsLike(Line end) => opening?.Type == end.Type;

    /// <summary>In the order of the script; an inner block stands as one node.</summary>
    public List<LineComponent> LineChildren { get; } = [];

    /// <summary>All nodes inside, in the order of the script.</summary>
    public IEnumerable<LineComponent> AllNodes => LineChildren.SelectMany(static node => node is LineGroup block ? block.AllNodes.Prepend(node) : [node]);

    /// <summary>The nodes as the block runs them. May hold steps that the script does not show.</summary>
    public List<LineComponent> LineChildrenLogic
    {
        get => lineChildrenLogic ?? LineChildren;
        protected set => lineChildrenLogic = value;
    }

    public override void FastComplete() => Interpreter.FeedLinesAndFastComplete(LineChildren);

    public override void Execute() => Interpreter.FeedLinesAndExecute(LineChildren);

    /// <summary>Called once, when the block is closed and holds all its nodes. An exception leaves the block out of the chapter.</summary>
    public virtual void OrganizeGroup() { }

    /// <summary>The nodes have run out. Ends the block's run, or runs something more.</summary>
    public virtual void PreExitGroup() => EndExecute();

    /// <summary>The same in a silent replay.</summary>
    /// <returns>False: the block has fed more nodes, so the replay stays in it.</returns>
    public virtual bool FastPreExitGroup() => true;

    public virtual void OrganizeLogic() => lineChildrenLogic = LineChildren;

    /// <summary>Tells a replay what goes with the end of the block.</summary>
    public virtual void CloseOnScreen(FastCompleteResourceCache screen) { }

    /// <summary>Replays the block on the way to a certain node.</summary>
    /// <param name="param">The node inside this block that must be reached; empty when any way will do.</param>
    public virtual void FastCompleteWithOption(IReadOnlyList<object> param) => Interpreter.FeedLinesAndFastComplete(LineChildrenLogic);

    public void AddComponent(LineComponent component, int siblingIndex = -1)
    {
        if (siblingIndex >= 0 && siblingIndex < LineChildren.Count)
            LineChildren.Insert(siblingIndex, component);
        else
            LineChildren.Add(component);
        component.Parent = this;
    }

    public void RemoveComponent(LineComponent component) => LineChildren.Remove(component);
}

/// <summary>A block that shows nothing but its lines.</summary>
public abstract class TracelessGroup(LineComponent? parent) : LineGroup(parent)
{
    public override void LeaveOnScreen(FastCompleteResourceCache screen) { }
}
