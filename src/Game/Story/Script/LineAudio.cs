/// <summary>
/// Adds just the type Audio to Line, so it passes at once.
/// </summary>
public sealed class LineAudio : Line
{
    public override LineType Type => LineType.Audio;
}
