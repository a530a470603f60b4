/// <summary>"*StartComponentDisplay" to "*EndComponentDisplay": a panel of two modules, with a choice inside if the script has one.</summary>
public sealed class LineGroupComponentDisplay(LineComponent? parent = null) : LineGroup(parent)
{
    private const string MultiChoice = "MultiChoice";

    private List<LineComponent> steps = [];

    public override LineType Type => LineType.GroupComponentDisplay;

    public OrderedDictionary<string, string>? ComponentDisplayParamDict { get; set; }

    /// <summary>Only the choice inside has a tag.</summary>
    public string? Tag => null;

    /// <summary>What the panel shows.</summary>
    public LineComponentDisplaySetting? _displaySetting { get; private set; }

    /// <summary>What the reader can do with the panel.</summary>
    public LineComponentDisplaySetting? _operationSetting { get; private set; }

    /// <summary>The panel asks, and nothing would ever lead on.</summary>
    public bool LacksAnswers => _operationSetting?.ModuleType == MultiChoice && LineChildrenLogic.Count == 0;

    /// <summary>The story tells what an answer leads to: the panel is away, and may come back with the question.</summary>
    public bool IsAway
    {
        get
        {
            var line = Interpreter.CurLineComp;
            while (line is not null && line != this && line is not LineGroupRoute)
                line = line.Parent;
            return line is LineGroupRoute;
        }
    }

    public override void OrganizeGroup()
    {
        LineGroupComponentChoice? componentChoice = null;
        foreach (var child in LineChildren)
        {
            if (child is LineComponentDisplaySetting { _isDisplayModule: true } display)
                _displaySetting = display;
            else if (child is LineComponentDisplaySetting { _isOperationModule: true } operation)
                _operationSetting = operation;
            else if (child is LineGroupComponentChoice choice)
            {
                // The panel holds one choice and nothing after it.
                componentChoice = choice;
                break;
            }
            else if (!child.IsRemark)
                ScriptFaults.Report(child, "[Script] LineGroupComponentDisplay not support! " + child.Type,
                    "A component display holds only its two modules and one choice. This is left out.");
        }
        LineChildrenLogic = componentChoice is null ? [] : [componentChoice];
        CheckNull();
        steps = componentChoice is null ? [new LineEmpty { TextLineCount = TextLineCount }] : [componentChoice];
    }

    /// <summary>Tells the writer what the block lacks.</summary>
    public void CheckNull()
    {
        if (_displaySetting is null)
            ScriptFaults.Report(this, "[Script] LineGroupComponentDisplay not has DisplayModule!",
                "What to show is missing: a line \"#DisplayModule (File ...)\".");
        if (_operationSetting is null)
            ScriptFaults.Report(this, "[Script] LineGroupComponentDisplay not has OperationModule!",
                "What to do with it is missing: a line \"#OperationModule (Type ...)\".");
        else if (LacksAnswers)
            ScriptFaults.Report(this, "[Script] LineGroupComponentDisplay not has ComponentChoice!",
                "The panel asks, but nothing can be answered: a block from \"*StartComponentChoice\" to \"*EndComponentChoice\" is missing.");
        else if (_operationSetting.ModuleType is not (null or MultiChoice) && LineChildrenLogic is [var choice])
            ScriptFaults.Warn(choice, "[Script] LineGroupComponentDisplay doesn't ask its ComponentChoice!",
                "Readers aren't asked this, and the first answer is taken: only \"#OperationModule (Type MultiChoice)\" shows the options.");
    }

    public override void Execute()
    {
        DisplayManager.DisplayComponentDisplay(this);
        Interpreter.FeedLinesAndExecute(steps);
    }

    public override void PreExitGroup()
    {
        DisplayManager.DisplayComponentClose();
        EndExecute();
    }

    public override void FastComplete() => Interpreter.FeedLinesAndFastComplete(steps);

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EmptyStage();
        screen.Open(this, OwnView.None);
    }

    public override void CloseOnScreen(FastCompleteResourceCache screen) => screen.Close(this);

    /// <summary>The reader left while the panel was open.</summary>
    public override void PrepareResource() => DisplayManager.DisplayComponentDisplay(this);

    public override void FastCompleteWithOption(IReadOnlyList<object> param) => FastComplete();
}
