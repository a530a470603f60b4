/// <summary>
/// Reports TV; the block LineGroupTV reports GroupTV instead.
/// </summary>
public sealed class LineTV : Line
{
    public override LineType Type => LineType.TV;
}
