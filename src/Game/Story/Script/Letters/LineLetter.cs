/// <summary>"*AddLetter" to "*RemoveLetter": a letter that the reader reads.</summary>
public sealed class LineLetter : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.Letter;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        // The end is one word with its "*".
        command = node is FabletGrammar.Ladd_letterContext start
            ? start.add_letter().GetText().TrimEnd()
            : ((FabletGrammar.Lremove_letterContext)node).remove_letter().GetText()[1..];
    }

    public bool IsStart() => command == CommandConstants.ADD_LETTER;

    public bool IsEnd() => command == CommandConstants.REMOVE_LETTER;

    public LineGroup CreateLineGroup() => new LineGroupLetter(this);

    public override string ToString() => "*" + command;
}
