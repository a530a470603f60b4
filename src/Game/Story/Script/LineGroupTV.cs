/// <summary>
/// Reports GroupTV; line number and column come from the opening statement.
/// </summary>
public sealed class LineGroupTV(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupTV;
}
