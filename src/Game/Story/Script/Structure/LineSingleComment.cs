/// <summary>"// a note for writers". Counts as a line that was read, like every other.</summary>
public sealed class LineSingleComment : TracelessLine
{
    public override LineType Type => LineType.SingleComment;

    public override string ToString() => Written;
}
