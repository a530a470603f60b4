public sealed class LineIf : Line
{
    public override LineType Type => LineType.If;
}
