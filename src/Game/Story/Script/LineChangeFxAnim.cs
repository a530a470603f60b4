/// <summary>
/// Adds just the type ChangeFXAnim to Line and passes at once.
/// </summary>
public sealed class LineChangeFxAnim : Line
{
    public override LineType Type => LineType.ChangeFXAnim;
}
