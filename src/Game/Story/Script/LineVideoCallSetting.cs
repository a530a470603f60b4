/// <summary>
/// Reports VideoCallSetting, distinct from both VideoCall and VideoCallChange.
/// </summary>
public sealed class LineVideoCallSetting : Line
{
    public override LineType Type => LineType.VideoCallSetting;
}
