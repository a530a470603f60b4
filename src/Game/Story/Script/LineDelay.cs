/// <summary>
/// Sets the type to Delay and holds no duration of its own.
/// </summary>
public sealed class LineDelay : Line
{
    public override LineType Type => LineType.Delay;
}
