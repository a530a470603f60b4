/// <summary>"*AddLetter" to "*RemoveLetter": a letter that the reader reads.</summary>
public sealed class LineLetter() : LineStartEnd(CommandConstants.ADD_LETTER, CommandConstants.REMOVE_LETTER)
{
    public override LineType Type => LineType.Letter;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        // The end is one word with its "*".
        command = node is FabletGrammar.Ladd_letterContext start
            ? start.add_letter().GetText().TrimEnd()
            : ((FabletGrammar.Lremove_letterContext)node).remove_letter().GetText()[1..];
    }

    public override LineGroup CreateLineGroup() => new LineGroupLetter(this);
}
