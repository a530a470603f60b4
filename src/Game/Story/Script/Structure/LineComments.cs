/// <summary>One line of a note between "/*" and "*/".</summary>
public sealed class LineComments : TracelessLine
{
    public override LineType Type => LineType.Comments;

    public override string ToString() => Written;
}
