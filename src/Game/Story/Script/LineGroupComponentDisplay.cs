/// <summary>
/// Reports GroupComponentDisplay and inherits child handling and replay from LineGroup.
/// </summary>
public sealed class LineGroupComponentDisplay(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupComponentDisplay;
}
