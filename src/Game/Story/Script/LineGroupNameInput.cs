/// <summary>
/// Reports GroupNameInput and inherits the handling of its nodes from LineGroup.
/// </summary>
public sealed class LineGroupNameInput(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupNameInput;
}
