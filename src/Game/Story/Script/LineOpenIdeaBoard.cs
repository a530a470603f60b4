/// <summary>
/// Reports OpenIdeaBoard; the tutorial variant has a type of its own.
/// </summary>
public sealed class LineOpenIdeaBoard : Line
{
    public override LineType Type => LineType.OpenIdeaBoard;
}
