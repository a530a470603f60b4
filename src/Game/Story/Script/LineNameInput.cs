public sealed class LineNameInput : Line
{
    public override LineType Type => LineType.NameInput;
}
