/// <summary>
/// Reports ShowAppearance; the block LineGroupShowAppearance reports GroupShowAppearance.
/// </summary>
public sealed class LineShowAppearance : Line
{
    public override LineType Type => LineType.ShowAppearance;
}
