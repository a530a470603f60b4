/// <summary>
/// Adds just the type Chat to Line, so it passes at once.
/// </summary>
public sealed class LineChat : Line
{
    public override LineType Type => LineType.Chat;
}
