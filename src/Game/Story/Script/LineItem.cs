/// <summary>
/// Returns the fixed type Item and stores no item data itself.
/// </summary>
public sealed class LineItem : Line
{
    public override LineType Type => LineType.Item;
}
