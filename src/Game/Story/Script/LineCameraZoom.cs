/// <summary>
/// Adds just the type CameraZoom to Line, so it passes at once.
/// </summary>
public sealed class LineCameraZoom : Line
{
    public override LineType Type => LineType.CameraZoom;
}
