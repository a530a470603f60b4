/// <summary>"*StartInsertGroup" to "*EndInsertGroup": pieces of script that are read only where the chapter opens them.</summary>
public sealed class LineInsertGroup() : LineStartEnd(CommandConstants.START_INSERT_GROUP, CommandConstants.END_INSERT_GROUP)
{
    public override LineType Type => LineType.InsertGroup;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Linsert_groupContext)node).insert_group().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupInsert(this);
}
