/// <summary>
/// Reports LetterDestory, a type whose name differs from the class name.
/// </summary>
public sealed class LineDestoryWriteLetter : Line
{
    public override LineType Type => LineType.LetterDestory;
}
