public sealed class LineScene : Line
{
    public override LineType Type => LineType.Scene;
}
