/// <summary>
/// Adds just the type ChangeDefaultEmotion to Line and passes at once.
/// </summary>
public sealed class LineChangeDefaultEmotion : Line
{
    public override LineType Type => LineType.ChangeDefaultEmotion;
}
