/// <summary>"*StartConfirm" to "*EndConfirm": asks whether a look or a name is right. A "no" makes the block around it begin again.</summary>
public sealed class LineGroupConfirm(LineComponent? parent = null) : LineGroupQuestion(parent)
{
    public override LineType Type => LineType.GroupConfirm;

    public bool ShouldRestart { get; set; } = true;

    /// <summary>What kind of block this one stands in; it decides how the question looks.</summary>
    public LineType Belonging { get; set; }

    protected override string Command => CommandConstants.START_CONFIRM;

    public override void Execute()
    {
        if (Belonging is LineType.GroupNameInput or LineType.GroupLookChoice)
        {
            DisplayManager.DisplayConfirm(this);
            return;
        }
        ScriptFaults.Report(this, "[Script] A Confirm block asks about nothing and is passed over",
            "A confirmation belongs into a name input or a look choice. Here it is passed over.");
        EndExecute();
    }

    /// <summary>Records the reader's answer.</summary>
    public void Answer(bool isYes)
    {
        ShouldRestart = !isYes;
        Director.SaveChoice(Tag, CommandConstants.CHOICE_LETTERS[isYes ? 0 : 1]);
    }

    public override void FastComplete() => ShouldRestart = Director.GetSavedChoice(Tag) == CommandConstants.CHOICE_LETTERS[1];

    public override void FastCompleteWithOption(IReadOnlyList<object> param) => FastComplete();

    public override void SetTag(LineTag line)
    {
        if (Tag is not null)
            ScriptFaults.Warn(line, "[Script] 有多于一个打点行在 *StartConfirm - EndConfirm block", ScriptFaults.SecondTag);
        base.SetTag(line);
    }

    public override void SetPromptLine(LineDialogue line)
    {
        if (PromptLine is not null)
            ScriptFaults.Warn(line, "[Script] 有多于一个提示行在 *StartChoice - EndChoice block", ScriptFaults.SecondQuestion);
        base.SetPromptLine(line);
    }
}
