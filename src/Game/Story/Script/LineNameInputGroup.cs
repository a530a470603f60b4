/// <summary>
/// Reports NameInputGroup although it is a single Line, not a LineGroup.
/// </summary>
public sealed class LineNameInputGroup : Line
{
    public override LineType Type => LineType.NameInputGroup;
}
