/// <summary>"*GainItem key": the story remembers that the reader has it.</summary>
public sealed class LineItem : Line
{
    public string ItemName { get; private set; } = "";

    public override LineType Type => LineType.Item;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        ItemName = ((FabletGrammar.Lgain_itemContext)node).itemname().GetText();
    }

    public override void Execute()
    {
        // Additions happen once a tag, so each statement needs one.
        Director.SDM.AddAttribute(ItemName, $"GainItem_{ItemName}_{TextLineCount}", 1);
        EndExecute();
    }

    public override string ToString() => $"*{CommandConstants.GAIN_ITEM} {ItemName}";
}
