/// <summary>
/// Reports GroupRoute and feeds its children to the interpreter through LineGroup.
/// </summary>
public sealed class LineGroupRoute(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupRoute;
}
