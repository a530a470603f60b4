/// <summary>
/// Reports GroupSexChoose, the block counterpart in name to LineGenderChoice's SexChoose.
/// </summary>
public sealed class LineGroupGenderChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupSexChoose;
}
