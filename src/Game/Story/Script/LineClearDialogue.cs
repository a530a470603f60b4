/// <summary>
/// Adds just the type ClearDialogue to Line and passes at once.
/// </summary>
public sealed class LineClearDialogue : Line
{
    public override LineType Type => LineType.ClearDialogue;
}
