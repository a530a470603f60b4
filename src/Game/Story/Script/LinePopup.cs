/// <summary>
/// Returns the fixed type Popup and keeps no text property itself.
/// </summary>
public sealed class LinePopup : Line
{
    public override LineType Type => LineType.Popup;
}
