/// <summary>
/// Returns the fixed type OpenPoster and inherits the rest from Line.
/// </summary>
public sealed class LineOpenPoster : Line
{
    public override LineType Type => LineType.OpenPoster;
}
