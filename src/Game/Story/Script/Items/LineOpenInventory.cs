/// <summary>"*OpenInventory key": the reader looks through the inventory, beginning at that item.</summary>
public sealed class LineOpenInventory : TracelessLine
{
    private string? itemName;

    public override LineType Type => LineType.OpenInventory;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        itemName = ((FabletGrammar.Lopen_InventoryContext)node).itemname()?.GetText();
    }

    /// <summary>The view ends the line, when the reader closes it.</summary>
    public override void Execute() =>
        DisplayManager.UIManager.DisplayInventoryView(shouldEndExecute: true, openFormStory: true, itemName);

    public override string ToString() => $"*{CommandConstants.OPEN_INVENTORY} {itemName}";
}
