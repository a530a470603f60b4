/// <summary>"*StartCondition" to "*EndCondition": the first option whose condition is met is taken, unseen.</summary>
public sealed class LineCondition : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.Condition;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lcondition_commandContext)node).condition_command().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_CONDITION;

    public bool IsEnd() => command == CommandConstants.END_CONDITION;

    public LineGroup CreateLineGroup() => new LineGroupCondition(this);

    public override string ToString() => "*" + command;
}
