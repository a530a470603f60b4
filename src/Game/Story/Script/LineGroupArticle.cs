/// <summary>
/// Reports GroupArticle; LineGroup feeds the children to the interpreter.
/// </summary>
public sealed class LineGroupArticle(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupArticle;
}
