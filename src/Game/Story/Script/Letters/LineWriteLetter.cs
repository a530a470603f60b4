/// <summary>
/// Opens or closes the block of a letter being written: Init reads the word that IsStart and IsEnd
/// compare, and CreateLineGroup makes the block.
/// </summary>
public sealed class LineWriteLetter() : LineStartEnd(CommandConstants.START_WRITE_LETTER, CommandConstants.END_WRITE_LETTER)
{
    public override LineType Type => LineType.WriteLetter;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lwrite_letterContext)node).write_letter().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupWriteLetter(this);
}
