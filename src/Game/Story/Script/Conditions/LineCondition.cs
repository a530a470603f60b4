/// <summary>"*StartCondition" to "*EndCondition": the first option whose condition is met is taken, unseen.</summary>
public sealed class LineCondition() : LineStartEnd(CommandConstants.START_CONDITION, CommandConstants.END_CONDITION)
{
    public override LineType Type => LineType.Condition;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lcondition_commandContext)node).condition_command().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupCondition(this);
}
