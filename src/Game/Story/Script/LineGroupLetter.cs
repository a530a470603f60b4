/// <summary>
/// Reports GroupLetter; its children run in list order through LineGroup.
/// </summary>
public sealed class LineGroupLetter(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupLetter;
}
