/// <summary>
/// Adds just the type ComponentDisplay to Line and passes at once.
/// </summary>
public sealed class LineComponentDisplay : Line
{
    public override LineType Type => LineType.ComponentDisplay;
}
