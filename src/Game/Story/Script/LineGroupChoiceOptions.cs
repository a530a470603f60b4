/// <summary>
/// Reports GroupChoiceOptions; its children are held and run by LineGroup.
/// </summary>
public sealed class LineGroupChoiceOptions(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupChoiceOptions;
}
