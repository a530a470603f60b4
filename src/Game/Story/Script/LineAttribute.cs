/// <summary>
/// Adds just the type Attribute to Line, so it passes at once.
/// </summary>
public sealed class LineAttribute : Line
{
    public override LineType Type => LineType.Attribute;
}
