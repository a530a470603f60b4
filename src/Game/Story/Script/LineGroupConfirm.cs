/// <summary>
/// Reports GroupConfirm; without a parent its text is empty until set.
/// </summary>
public sealed class LineGroupConfirm(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupConfirm;
}
