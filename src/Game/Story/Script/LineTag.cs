public sealed class LineTag : Line
{
    public override LineType Type => LineType.Tag;
}
