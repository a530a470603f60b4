/// <summary>"*ItemDisplay Description" and "*ItemDisplay Close": moves on the item that a choice shows.</summary>
public sealed class LineItemDisplay : Line
{
    public override LineType Type => LineType.ItemDisplay;

    /// <summary>"Description" or "Close".</summary>
    public string _action { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        _action = ((FabletGrammar.Litem_displayContext)node).action().GetText();
    }

    /// <summary>The item's view ends the line.</summary>
    public override void Execute() => DisplayManager.UIManager.DisplayItemChoiceAction(this);

    public override string ToString() => $"*{CommandConstants.ITEM_DISPLAY} {_action}";
}
