/// <summary>
/// Reports InsertGroup; the block LineGroupInsert reports the reversed name, GroupInsert.
/// </summary>
public sealed class LineInsertGroup : Line
{
    public override LineType Type => LineType.InsertGroup;
}
