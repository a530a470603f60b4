public sealed class LineDialogue : Line
{
    public override LineType Type => LineType.Dialogue;
}
