public sealed class LineWriteLetter : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.WriteLetter;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lwrite_letterContext)node).write_letter().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_WRITE_LETTER;

    public bool IsEnd() => command == CommandConstants.END_WRITE_LETTER;

    public LineGroup CreateLineGroup() => new LineGroupWriteLetter(this);

    public override string ToString() => "*" + command;
}
