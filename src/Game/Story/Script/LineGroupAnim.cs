/// <summary>
/// Receives its opening statement from LineAnim.CreateLineGroup and reports the type GroupAnim.
/// </summary>
public sealed class LineGroupAnim(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupAnim;
}
