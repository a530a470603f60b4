/// <summary>A writer's notes between "/*" and "*/".</summary>
public sealed class LineGroupMultiComments(LineComponent? parent = null) : TracelessGroup(parent)
{
    public override LineType Type => LineType.GroupMultiComments;
}
