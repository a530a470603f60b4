/// <summary>
/// Adds just the type AutoPlay to Line, so it passes at once.
/// </summary>
public sealed class LineAutoPlay : Line
{
    public override LineType Type => LineType.AutoPlay;
}
