/// <summary>"*ItemDisplay Description" and "*ItemDisplay Close": moves on the item that a choice shows.</summary>
public sealed class LineItemDisplay : TracelessLine
{
    public override LineType Type => LineType.ItemDisplay;

    /// <summary>"Description" or "Close".</summary>
    public string _action { get; private set; } = "";

    public bool IsDescription => _action == "Description";

    /// <summary>Shows the item. Null outside the routes of such a choice.</summary>
    public LineGroupChoice? Choice
    {
        get
        {
            var block = Parent;
            while (block is not (null or LineGroupChoice { ShowsItem: true }))
                block = block.Parent;
            return (LineGroupChoice?)block;
        }
    }

    /// <summary>The next line speaks of the item, too.</summary>
    public bool GoesOn => Parent?.LineChildren is { } lines && lines.ElementAtOrDefault(lines.IndexOf(this) + 1) is LineItemDisplay;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        _action = ((FabletGrammar.Litem_displayContext)node).action().GetText();
    }

    /// <summary>The item's view ends the line.</summary>
    public override void Execute() => DisplayManager.UIManager.DisplayItemChoiceAction(this);

    public override string ToString() => $"*{CommandConstants.ITEM_DISPLAY} {_action}";
}
