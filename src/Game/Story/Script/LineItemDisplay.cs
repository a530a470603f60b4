/// <summary>
/// Reports ItemDisplay, so type checks can separate it from Item.
/// </summary>
public sealed class LineItemDisplay : Line
{
    public override LineType Type => LineType.ItemDisplay;
}
