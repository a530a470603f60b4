/// <summary>
/// Reports GroupVideoCall, with running and replay inherited from LineGroup.
/// </summary>
public sealed class LineGroupVideoCall(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupVideoCall;
}
