/// <summary>"*AutoPlay On" to "*AutoPlay Off": the story goes on by itself.</summary>
public sealed class LineAutoPlay : TracelessLine, IStartEnd
{
    private string state = "";

    public override LineType Type => LineType.AutoPlay;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        state = ((FabletGrammar.Lauto_playContext)node).auto_play_state().GetText();
    }

    public bool IsStart() => state == CommandConstants.ON;

    public bool IsEnd() => state == CommandConstants.OFF;

    public LineGroup CreateLineGroup() => new LineGroupAutoPlay(this);

    public override string ToString() => $"*{CommandConstants.AUTO_PLAY} {state}";
}
