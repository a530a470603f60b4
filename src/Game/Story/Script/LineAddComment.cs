/// <summary>
/// Adds just the type AddComment to Line, so it passes at once.
/// </summary>
public sealed class LineAddComment : Line
{
    public override LineType Type => LineType.AddComment;
}
