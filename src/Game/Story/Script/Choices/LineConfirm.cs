/// <summary>"*StartConfirm" to "*EndConfirm": asks whether a name or a look shall stay.</summary>
public sealed class LineConfirm : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.Confirm;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.LconfirmContext)node).confirm().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_CONFIRM;

    public bool IsEnd() => command == CommandConstants.END_CONFIRM;

    public LineGroup CreateLineGroup() => new LineGroupConfirm(this);

    public override string ToString() => "*" + command;
}
