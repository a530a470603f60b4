/// <summary>
/// Reports GroupAutoPlay and keeps the inherited way of running its children.
/// </summary>
public sealed class LineGroupAutoPlay(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupAutoPlay;
}
