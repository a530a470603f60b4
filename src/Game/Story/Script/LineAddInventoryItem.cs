/// <summary>
/// Adds just the type AddInventoryItem to Line and passes at once.
/// </summary>
public sealed class LineAddInventoryItem : Line
{
    public override LineType Type => LineType.AddInventoryItem;
}
