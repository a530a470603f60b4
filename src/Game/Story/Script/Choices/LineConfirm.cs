/// <summary>"*StartConfirm" to "*EndConfirm": asks whether a name or a look shall stay.</summary>
public sealed class LineConfirm() : LineStartEnd(CommandConstants.START_CONFIRM, CommandConstants.END_CONFIRM)
{
    public override LineType Type => LineType.Confirm;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.LconfirmContext)node).confirm().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupConfirm(this);
}
