/// <summary>"#DisplayModule (File clock)": one of the two modules of a component display. The block reads it.</summary>
public sealed class LineComponentDisplaySetting : Line
{
    public bool _isDisplayModule, _isOperationModule;

    public override LineType Type => LineType.ComponentDisplaySetting;
}
