/// <summary>A writer's notes between "/*" and "*/".</summary>
public sealed class LineGroupMultiComments(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupMultiComments;
}
