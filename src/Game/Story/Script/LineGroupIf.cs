/// <summary>
/// Reports GroupIf; the condition text itself is kept in LineIf.
/// </summary>
public sealed class LineGroupIf(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupIf;
}
