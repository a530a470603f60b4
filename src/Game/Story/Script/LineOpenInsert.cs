/// <summary>
/// Reports OpenInsert, which is separate from InsertGroup and InsertOption.
/// </summary>
public sealed class LineOpenInsert : Line
{
    public override LineType Type => LineType.OpenInsert;
}
