/// <summary>
/// Adds just the type AppearanceChoice to Line and passes at once.
/// </summary>
public sealed class LineAppearanceChoice : Line
{
    public override LineType Type => LineType.AppearanceChoice;
}
