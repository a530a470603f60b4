/// <summary>
/// Sets the type to SendImage and stores no image name itself.
/// </summary>
public sealed class LineSendImage : Line
{
    public override LineType Type => LineType.SendImage;
}
