/// <summary>"/*" and "*/", each on a line of its own.</summary>
public sealed class LineMultiComments : TracelessLine, IStartEnd
{
    public override LineType Type => LineType.MultiComments;

    public bool IsStart() => Text == CommandConstants.MULTICOMMENTSSTART;

    public bool IsEnd() => Text == CommandConstants.MULTICOMMENTSEND;

    public LineGroup CreateLineGroup() => new LineGroupMultiComments(this);

    public override string ToString() => Text;
}
