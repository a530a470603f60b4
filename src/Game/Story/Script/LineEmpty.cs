/// <summary>
/// Gives an empty statement its own type, Empty, and no data.
/// </summary>
public sealed class LineEmpty : Line
{
    public override LineType Type => LineType.Empty;
}
