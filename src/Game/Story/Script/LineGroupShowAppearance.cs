/// <summary>
/// Reports GroupShowAppearance; the opening statement, if given, supplies its text.
/// </summary>
public sealed class LineGroupShowAppearance(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupShowAppearance;
}
