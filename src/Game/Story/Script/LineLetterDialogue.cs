/// <summary>
/// Reports LetterDialogue, so checks for the type Dialogue don't match it.
/// </summary>
public sealed class LineLetterDialogue : Line
{
    public override LineType Type => LineType.LetterDialogue;
}
