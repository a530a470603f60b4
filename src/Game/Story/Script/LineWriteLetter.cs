/// <summary>
/// Reports WriteLetter, which differs from the Letter of LineLetter.
/// </summary>
public sealed class LineWriteLetter : Line
{
    public override LineType Type => LineType.WriteLetter;
}
