/// <summary>
/// Reports OpenInventoryTutorial and is no LineOpenInventory in type tests.
/// </summary>
public sealed class LineOpenInventoryTutorial : Line
{
    public override LineType Type => LineType.OpenInventoryTutorial;
}
