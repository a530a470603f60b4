/// <summary>
/// Returns the fixed type Effect; all other behaviour comes from Line.
/// </summary>
public sealed class LineEffect : Line
{
    public override LineType Type => LineType.Effect;
}
