/// <summary>
/// Reports GroupMultiRoute; single routes have their own block type, GroupRoute.
/// </summary>
public sealed class LineGroupMultiRoute(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupMultiRoute;
}
