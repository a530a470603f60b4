/// <summary>
/// Reports SingleComment, so checks for MultiComments don't cover this statement.
/// </summary>
public sealed class LineSingleComment : Line
{
    public override LineType Type => LineType.SingleComment;
}
