/// <summary>
/// Reports VideoCallChange and isn't a LineVideoCall in type tests.
/// </summary>
public sealed class LineVideoCallChange : Line
{
    public override LineType Type => LineType.VideoCallChange;
}
