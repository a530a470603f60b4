public sealed class LineComponentDisplaySetting : Line
{
    public override LineType Type => LineType.ComponentDisplaySetting;
}
