/// <summary>
/// Adds just the type AddIdeaBoardItem to Line and passes at once.
/// </summary>
public sealed class LineAddIdeaBoardItem : Line
{
    public override LineType Type => LineType.AddIdeaBoardItem;
}
