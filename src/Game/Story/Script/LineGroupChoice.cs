/// <summary>
/// Left unsealed because LineGroupComponentChoice and LineGroupLoopDialog derive from it.
/// </summary>
public class LineGroupChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupChoice;
}
