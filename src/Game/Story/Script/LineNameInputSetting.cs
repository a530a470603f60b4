public sealed class LineNameInputSetting : Line
{
    public override LineType Type => LineType.NameInputSetting;
}
