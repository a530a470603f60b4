/// <summary>"*StartLoopDialog clues" to "*EndLoopDialog": what a mini-game asks until its goal is reached.</summary>
public sealed class LineLoopDialog() : LineStartEnd(CommandConstants.START_SEARCH_ANALY, CommandConstants.END_SEARCH_ANALY)
{
    public override LineType Type => LineType.LoopDialog;

    public string Events { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        // The cast holds only for a loop dialog statement; another kind of line throws here.
        var statement = (FabletGrammar.Lloop_DialogContext)node;
        // The keyword is kept as the script wrote it, so ToString can give back "*StartLoopDialog
        // clues" with Events after the blank.
        command = statement.loop_Dialog().GetText();
        Events = statement.events().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupLoopDialog(this);

    public override string ToString() => $"*{command} {Events}";
}
