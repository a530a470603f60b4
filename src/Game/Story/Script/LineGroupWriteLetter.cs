/// <summary>
/// Reports GroupWriteLetter, not GroupLetter, so the two can be told apart.
/// </summary>
public sealed class LineGroupWriteLetter(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupWriteLetter;
}
