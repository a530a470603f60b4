/// <summary>"*StartInsertGroup" to "*EndInsertGroup": pieces of script that are read only where the chapter opens them.</summary>
public sealed class LineInsertGroup : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.InsertGroup;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Linsert_groupContext)node).insert_group().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_INSERT_GROUP;

    public bool IsEnd() => command == CommandConstants.END_INSERT_GROUP;

    public LineGroup CreateLineGroup() => new LineGroupInsert(this);

    public override string ToString() => "*" + command;
}
