/// <summary>
/// Sets the type to ModelZoom and holds no zoom values itself.
/// </summary>
public sealed class LineModelZoom : Line
{
    public override LineType Type => LineType.ModelZoom;
}
