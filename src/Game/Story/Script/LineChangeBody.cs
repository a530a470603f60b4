/// <summary>
/// Adds just the type ChangeBody to Line, so it passes at once.
/// </summary>
public sealed class LineChangeBody : Line
{
    public override LineType Type => LineType.ChangeBody;
}
