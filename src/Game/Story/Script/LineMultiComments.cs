/// <summary>
/// Reports MultiComments, which differs from the SingleComment of LineSingleComment.
/// </summary>
public sealed class LineMultiComments : Line
{
    public override LineType Type => LineType.MultiComments;
}
