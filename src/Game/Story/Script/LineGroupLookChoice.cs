/// <summary>
/// Derives directly from LineGroup, so tests for LineGroupChoice don't match it.
/// </summary>
public sealed class LineGroupLookChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupLookChoice;
}
