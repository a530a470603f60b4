/// <summary>"*GainItem key": the story remembers that the reader has it.</summary>
public sealed class LineItem : TracelessLine
{
    public string ItemName { get; private set; } = "";

    public override LineType Type => LineType.Item;

    /// <summary>Additions happen once a tag, so each statement needs one: it holds while other lines come and go.</summary>
    public string Mark =>
        $"GainItem_{ItemName}_{Interpreter.AllOf<LineItem>().TakeWhile(item => item != this).Count(item => item.ItemName == ItemName)}";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        ItemName = ((FabletGrammar.Lgain_itemContext)node).itemname().GetText();
    }

    public override void Execute()
    {
        Director.SDM.AddAttribute(ItemName, Mark, 1);
        EndExecute();
    }

    public override void FastComplete()
    {
        if (!Interpreter.PutsBack(ItemName))
            Director.SDM.AddAttribute(ItemName, Mark, 1);
    }

    public override string ToString() => $"*{CommandConstants.GAIN_ITEM} {ItemName}";
}
