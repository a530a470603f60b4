/// <summary>
/// Adds just the type Anim to Line, so it passes at once.
/// </summary>
public sealed class LineAnim : Line
{
    public override LineType Type => LineType.Anim;
}
