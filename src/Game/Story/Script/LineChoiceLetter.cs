/// <summary>
/// Adds just the type ChoiceLetter to Line and passes without waiting.
/// </summary>
public sealed class LineChoiceLetter : Line
{
    public override LineType Type => LineType.ChoiceLetter;
}
