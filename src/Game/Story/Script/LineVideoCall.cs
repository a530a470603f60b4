/// <summary>
/// Reports VideoCall; changes and settings of calls have separate types.
/// </summary>
public sealed class LineVideoCall : Line
{
    public override LineType Type => LineType.VideoCall;
}
