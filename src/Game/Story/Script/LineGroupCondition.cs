/// <summary>
/// Reports GroupCondition and runs its children as LineGroup does, without choosing.
/// </summary>
public sealed class LineGroupCondition(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupCondition;
}
