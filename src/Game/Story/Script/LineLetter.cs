/// <summary>
/// Reports Letter; lines of dialogue in letters have type LetterDialogue.
/// </summary>
public sealed class LineLetter : Line
{
    public override LineType Type => LineType.Letter;
}
