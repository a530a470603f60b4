/// <summary>"*AddInventoryItem key 1 #gain_key".</summary>
public sealed class LineAddInventoryItem : StoryItemLine
{
    public override LineType Type => LineType.AddInventoryItem;

    public override string TagType => "AddInventoryItem";

    protected override StoryBottomMenuItem MenuItem => StoryBottomMenuItem.Inventory;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var item = (FabletGrammar.Ladd_InventoryItemContext)node;
        Read(item.itemname().GetText(), item.progress().GetText(), item.tag().GetText(), defaultProgress: 0, "AddInventory");
    }
}
