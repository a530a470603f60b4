/// <summary>
/// Returns the fixed type Confirm and inherits everything else from Line.
/// </summary>
public sealed class LineConfirm : Line
{
    public override LineType Type => LineType.Confirm;
}
