/// <summary>
/// Reports OpenIdeaBoardTutorial and doesn't derive from LineOpenIdeaBoard, so handle both.
/// </summary>
public sealed class LineOpenIdeaBoardTutorial : Line
{
    public override LineType Type => LineType.OpenIdeaBoardTutorial;
}
