/// <summary>"*Start" and "*Finish": the chapter is what stands between them.</summary>
public sealed class LineStartFinish : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.StartFinish;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lstart_finishContext)node).start_finish().GetText();
    }

    public bool IsStart() => command == CommandConstants.START;

    public bool IsEnd() => command == CommandConstants.FINISH;

    public LineGroup CreateLineGroup() => new LineGroupStory(this);

    public override string ToString() => "*" + command;
}
