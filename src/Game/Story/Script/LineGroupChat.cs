/// <summary>
/// Reports GroupChat; when its nodes run out, LineGroup ends the run.
/// </summary>
public sealed class LineGroupChat(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupChat;
}
