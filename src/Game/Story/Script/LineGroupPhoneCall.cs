/// <summary>
/// Reports GroupPhoneCall, kept apart from video calls by its type.
/// </summary>
public sealed class LineGroupPhoneCall(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupPhoneCall;
}
