/// <summary>
/// Adds just the type ComponentChoice to Line and passes without waiting.
/// </summary>
public sealed class LineComponentChoice : Line
{
    public override LineType Type => LineType.ComponentChoice;
}
