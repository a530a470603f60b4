/// <summary>
/// Adds just the type Choice to Line and passes without waiting.
/// </summary>
public sealed class LineChoice : Line
{
    public override LineType Type => LineType.Choice;
}
