/// <summary>
/// Sets the type to FullLine and adds no state to Line.
/// </summary>
public sealed class LineFullLine : Line
{
    public override LineType Type => LineType.FullLine;
}
