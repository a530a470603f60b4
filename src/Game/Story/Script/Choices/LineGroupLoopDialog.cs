/// <summary>
/// "*StartLoopDialog" to "*EndLoopDialog": options that a mini-game offers again and again, until its own goal is reached. The game
/// shows them and runs their routes; the block remembers which ones the reader has had.
/// </summary>
public sealed class LineGroupLoopDialog(LineComponent? parent = null) : LineGroupChoice(parent)
{
    private Action? executeCall, endGroupCall;
    private Func<bool>? checkEndCall;
    private LineOption? currentOption;

    public override LineType Type => LineType.GroupLoopDialog;

    /// <param name="executeCall">Offers the options.</param>
    /// <param name="endGroupCall">Goes on after the last route.</param>
    /// <param name="checkEndCall">Whether the goal is reached. Without it, the dialog ends when every option has been had.</param>
    public void AddCallBack(Action? executeCall, Action? endGroupCall, Func<bool>? checkEndCall) =>
        (this.executeCall, this.endGroupCall, this.checkEndCall) = (executeCall, endGroupCall, checkEndCall);

    /// <summary>Lines of the game don't count for the saved position.</summary>
    public void SetRunType() => Director.SetRunStoryType(ScriptInterpreter.RunStoryType.NoRecord);

    public void ClearRunType() => Director.SetRunStoryType(ScriptInterpreter.RunStoryType.Normal);

    /// <summary>The option whose route comes next.</summary>
    public new void HandleLoop(LineOption option) => currentOption = option;

    public bool HasAnyOption() => Options.Exists(option => option.CanVisit);

    /// <summary>The indexes of the options that the reader has had.</summary>
    public List<int> GetFinishOptions() => [.. Enumerable.Range(0, Options.Count).Where(index => !Options[index].CanVisit)];

    public override void Execute()
    {
        StoryUtility.TrackTagEvent(Tag);
        if (executeCall is not null)
        {
            executeCall();
            return;
        }
        ScriptFaults.Report(this, "[Script] StartLoopDialog outside a mini-game", "Only a mini-game offers these options. Use *StartChoice (Loop A,B) here.");
        EndExecute();
    }

    public override void FastComplete() { }

    public override void FastCompleteWithOption(IReadOnlyList<object> param) { }

    public override void PreExitGroup()
    {
        SaveOption(currentOption);
        if (checkEndCall?.Invoke() ?? !HasAnyOption())
        {
            endGroupCall?.Invoke();
            return;
        }
        if (checkEndCall is not null)
            DisplayManager.MoveOutCurChar();
        Execute();
    }

    /// <summary>Each entry of the tag holds all letters so far: "A", "A_C", "A_C_B".</summary>
    public void SaveOption(LineOption? option)
    {
        if (option is null)
            return;
        option.CanVisit = false;
        var earlier = Director.SDM.GetOption(Tag);
        Director.SDM.SetOption(Tag, earlier == "" ? option.ChoiceLetter! : $"{earlier}_{option.ChoiceLetter}");
    }

    public override void OrganizeGroup()
    {
        AddRoutes(ReadHead());
        if (TagLine is null)
            throw new InvalidOperationException(ScriptFaults.NeedsTag);
        AddUserData();
        OrganizeLogic();
    }

    /// <summary>Takes the options off the list that the reader has had.</summary>
    public void AddUserData()
    {
        var visited = Director.SDM.GetOption(Tag).Split('_');
        foreach (var option in Options.Where(option => visited.Contains(option.ChoiceLetter)))
            option.CanVisit = false;
    }

    protected override void DropHeadLine(LineComponent line) =>
        ScriptFaults.Warn(line, "[Script] Format incorrect for LineGroupChoice", HeadOnly);
}
