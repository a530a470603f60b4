/// <summary>
/// Reports GroupAppearanceOptions and takes text and position from its opening statement.
/// </summary>
public sealed class LineGroupAppearanceOptions(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupAppearanceOptions;
}
