/// <summary>A telephone call. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextPhoneCall : StoryUIContextDialogue
{
    /// <summary>The view begins with the lines when the reader has answered.</summary>
    public override Tween OnEnter(LineComponent line) => new Sequence().Append(base.OnEnter(line)).AppendCallback(() =>
    {
        var interpreter = StoryDirector.Instance.ScriptInterpreter;
        if (interpreter.CurLineComp == line && line is LineGroupPhoneCall call)
            interpreter.FeedLinesAndExecute(call.LineChildren);
    });

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName) { }
}
