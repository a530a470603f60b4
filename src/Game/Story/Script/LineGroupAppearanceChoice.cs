/// <summary>
/// Reports GroupAppearanceChoice; running its children in order is left to LineGroup.
/// </summary>
public sealed class LineGroupAppearanceChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupAppearanceChoice;
}
