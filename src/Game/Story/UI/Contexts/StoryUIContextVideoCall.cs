/// <summary>A video call. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextVideoCall : StoryUIContextDefault
{
    /// <summary>The lines are in place; the view begins with the first when the reader has answered.</summary>
    public override Tween OnEnter(LineComponent line) => new Sequence().Append(base.OnEnter(line)).AppendCallback(() =>
    {
        var interpreter = StoryDirector.Instance.ScriptInterpreter;
        if (line is LineGroupVideoCall call && interpreter.CurLineList == call.LineChildren)
            interpreter.StartExecute();
    });
}
