/// <summary>
/// Adds just the type CameraMove to Line, so it passes at once.
/// </summary>
public sealed class LineCameraMove : Line
{
    public override LineType Type => LineType.CameraMove;
}
