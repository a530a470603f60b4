/// <summary>
/// Identifies a statement as Condition; the block type GroupCondition is separate.
/// </summary>
public sealed class LineCondition : Line
{
    public override LineType Type => LineType.Condition;
}
