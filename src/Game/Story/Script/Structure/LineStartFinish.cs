/// <summary>"*Start" and "*Finish": the chapter is what stands between them.</summary>
public sealed class LineStartFinish() : LineStartEnd(CommandConstants.START, CommandConstants.FINISH)
{
    public override LineType Type => LineType.StartFinish;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lstart_finishContext)node).start_finish().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupStory(this);
}
