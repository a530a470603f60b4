/// <summary>
/// Adds just the type Comments to Line; IsRemark is false for it.
/// </summary>
public sealed class LineComments : Line
{
    public override LineType Type => LineType.Comments;
}
