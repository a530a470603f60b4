/// <summary>
/// Adds just the type ChangeAppearance to Line and passes at once.
/// </summary>
public sealed class LineChangeAppearance : Line
{
    public override LineType Type => LineType.ChangeAppearance;
}
