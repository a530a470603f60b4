public sealed class LineOption : Line
{
    public override LineType Type => LineType.Option;
}
