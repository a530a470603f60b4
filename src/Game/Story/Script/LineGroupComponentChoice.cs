/// <summary>
/// Derives from LineGroupChoice, so a type test for that matches too.
/// </summary>
public sealed class LineGroupComponentChoice(LineComponent? parent = null) : LineGroupChoice(parent)
{
    public override LineType Type => LineType.GroupComponentChoice;
}
