/// <summary>
/// Reports OpenInventory; the tutorial variant is a separate class and type.
/// </summary>
public sealed class LineOpenInventory : Line
{
    public override LineType Type => LineType.OpenInventory;
}
