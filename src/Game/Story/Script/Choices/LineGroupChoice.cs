using Quorvel;

/// <summary>
/// "*StartChoice" to "*EndChoice": the reader picks an option and reads its route. Options named by the parameter "Loop" lead back to
/// the choice, until another one is picked or none is left.
/// </summary>
public class LineGroupChoice : TracelessGroup
{
    /// <summary>What writers read of other lines between the options.</summary>
    protected const string HeadOnly = "Before the first route, a choice holds only its question, its tag and its options. This is left out.";

    private const int MostOptions = 3;

    private readonly LineGroupMultiRoute multiRoute = new();
    private LineGroupChoiceOptions? options;
    private List<LineComponent> steps = [];

    public LineGroupChoice(LineComponent? parent = null) : base(parent) { }

    public override LineType Type => LineType.GroupChoice;

    /// <summary>The parameters of the statement that opens the block; the same map.</summary>
    public OrderedDictionary<string, string>? ChoiceParamDict { get; set; }

    /// <summary>Shown with the options.</summary>
    public LineDialogue? PromptLine { get; set; }

    /// <summary>The options are things or pictures, with a view of their own.</summary>
    public bool HasView =>
        ChoiceParamDict is { } parameters && (parameters.ContainsKey(CommandConstants.FILE) || parameters.ContainsKey(CommandConstants.TYPE));

    /// <summary>The question is about something that the reader has.</summary>
    public bool ShowsItem => ChoiceParamDict?.ContainsKey(CommandConstants.ITEM) == true;

    /// <summary>Whoever asks stands on stage meanwhile.</summary>
    public bool IsAskedOnStage => this is not LineGroupComponentChoice && !HasView;

    public LineItemDisplay? ItemDisplay { get; private set; }

    public List<LineOption> Options { get; } = [];

    /// <summary>In the order of the options.</summary>
    public List<LineGroupRoute> Routes { get; } = [];

    /// <summary>The name under which the reader's letters are saved.</summary>
    public string Tag => TagLine?.Tag ?? "";

    internal string[] LoopLetters => ChoiceParamDict?.GetValueOrDefault(CommandConstants.LOOP)?.Split(',', StringSplitOptions.TrimEntries) ?? [];

    protected LineTag? TagLine { get; set; }

    /// <summary>Each option is a picture. Those that are hidden take no place, so there may be more than fit.</summary>
    private bool IsBetweenThings => ChoiceParamDict?.GetValueOrDefault(CommandConstants.TYPE) is not (null or CommandConstants.WRITE_LETTER);

    /// <summary>The reader can pick an option that has a button.</summary>
    private bool HasOpenOption => Options.Take(IsBetweenThings ? Options.Count : MostOptions).Any(IsOpen);

    private bool HasNextLetter => Director.OptionIndexRecorder.HasNextOption(Tag);

    public override void Execute()
    {
        if (!HasOpenOption)
        {
            // Nothing that the reader could tap.
            LogUtil.Error($"[Script] All options of the choice {Tag} (line {TextLineCount}) are hidden or locked");
            End();
            return;
        }
        Director.CurChoiceID = Tag;
        AnalyticsUtility.StartStoryChoice(Director.StoryCode, Tag, Director.ChapterIndex);
        Interpreter.FeedLinesAndExecute(steps);
    }

    /// <summary>
    /// The saved letters tell whether the reader was asked at this visit. Conditions can't: a replay adds nothing to the attributes, so they
    /// may decide differently now. They are asked only where the replay meets new questions.
    /// </summary>
    public override void FastComplete()
    {
        if (HasNextLetter || (Interpreter.MeetsNewQuestions && HasOpenOption))
            Replay();
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        options!.FastCompleteWithOption(param);
        Replay();
    }

    /// <summary>The reader sees the option and can pick it now.</summary>
    public bool IsOpen(LineOption option) =>
        option.CanVisit && !ANTLRUtility.HasMetHideCondition(option) && !ANTLRUtility.HasMetLockCondition(option);

    /// <summary>Where a replay goes that nobody can answer: not back to the question, if there is a way on.</summary>
    public string FindWayOn()
    {
        var open = Options.FindAll(IsOpen);
        return (open.Find(option => !LoopLetters.Contains(option.ChoiceLetter)) ?? open.FirstOrDefault() ?? Options[0]).ChoiceLetter!;
    }

    /// <summary>Records what the reader picked. The view that asked ends the step when it is closed.</summary>
    public void Pick(int index)
    {
        Director.SaveChoice(Tag, Options[index].ChoiceLetter!);
        Interpreter.CacheScriptData(index);
        HandleLoop(Options[index]);
    }

    /// <summary>For a question that can't be shown: the first open option is taken, and the step ends.</summary>
    public void PickUnseen()
    {
        Pick(Options.FindIndex(IsOpen));
        Interpreter.EndExecute();
    }

    /// <summary>Takes the picked option off the list; with one that does not loop, all of them.</summary>
    public void HandleLoop(LineOption option)
    {
        if (LoopLetters.Contains(option.ChoiceLetter))
            option.CanVisit = false;
        else
            Options.ForEach(each => each.CanVisit = false);
    }

    public override void PreExitGroup()
    {
        Director.CurChoiceID = "";
        if (HasOpenOption)
        {
            OnEnter();
            Execute();
        }
        else
            End();
    }

    public override bool FastPreExitGroup()
    {
        Director.CurChoiceID = "";
        if (!Director.IsCheatFastCompleting && Options.Exists(option => option.CanVisit))
        {
            var linesLeft = Interpreter.LinesToReplay;
            // The reader left before it was decided whether the choice comes again.
            if (linesLeft < 0)
                return false;
            if (linesLeft == 0 || HasNextLetter || (Interpreter.MeetsNewQuestions && HasOpenOption))
            {
                FeedLines();
                return false;
            }
        }
        Options.ForEach(option => option.CanVisit = true);
        return true;
    }

    /// <summary>The choice is offered once more.</summary>
    public void FeedLines()
    {
        Director.CurChoiceID = Tag;
        Interpreter.FeedLines(steps);
    }

    public override void OrganizeGroup()
    {
        AddRoutes(ReadHead());
        Routes.ForEach(multiRoute.AddRouteGroup);
        CheckNull();
        if (TagLine is null)
            throw new InvalidOperationException(ScriptFaults.NeedsTag);
        if (IsBetweenThings)
            CheckThings();
        else if (Options.Count > MostOptions)
            ScriptFaults.Warn(Options[MostOptions], "[Script] 暂不支持超过3个选项", "Three options fit on the screen. This one is never shown.");

        if (LoopLetters.FirstOrDefault(letter => !Options.Exists(option => option.ChoiceLetter == letter)) is { } missing)
            ScriptFaults.Warn(this, $"[Script] Loop names an option {missing}",
                $"No option {missing} is here to lead back: \"Loop\" lists letters of this choice's options.");
        if (ChoiceParamDict?.ContainsKey(CommandConstants.TIME) == true
            && !Options.Exists(option => option.ChoiceLetter == ChoiceParamDict.GetValueOrDefault(CommandConstants.DEFAULT)))
            ScriptFaults.Warn(this, "[Script] Time without an option for Default",
                "\"Time\" wants the letter of the option that is picked at its end, as in \"(Time 10|Default A)\".");

        options = new LineGroupChoiceOptions(this);
        steps = [options, TagLine, multiRoute];
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [.. Routes];

    /// <summary>Tells the writer what the block lacks.</summary>
    public virtual void CheckNull()
    {
        if (PromptLine is null)
            ScriptFaults.Warn(this, $"[Script] 第一个选项为 '{Options[0]}' 的*StartChoice下面需要有提示对话，例如MC: What?",
                "Nobody asks here. Write the question above the options, as in \"MC: What do I do?\".");
        if (TagLine is null)
            ScriptFaults.Warn(this, $"[Script] 第一个选项为 '{Options[0]}' 的*StartChoice下面需要有井号打点行，例如#Choice_STR1_something",
                ScriptFaults.NeedsTag);
    }

    public virtual void SetTag(LineTag line)
    {
        if (TagLine is not null)
            ScriptFaults.Warn(line, "[Script] 有多余打点行在 *StartChoice : " + line.Tag, ScriptFaults.SecondTag);
        TagLine = line;
    }

    public virtual void SetPromptLine(LineDialogue line)
    {
        if (PromptLine is not null)
            ScriptFaults.Warn(line, $"[Script] 有一个多余的提示行在 *StartChoice 下面 : '{line}'", ScriptFaults.SecondQuestion);
        PromptLine = line;
    }

    private void CheckThings()
    {
        if (ChoiceParamDict!.ContainsKey(CommandConstants.TIME))
            ScriptFaults.Warn(this, "[Script] Time in a choice between things", "No clock runs beside things: \"Time\" is for options that are only read.");
        foreach (var option in Options.Where(static option => string.IsNullOrEmpty(option.ItemFile)))
            ScriptFaults.Warn(option, $"[Script] The thing '{option}' has no picture", "Readers see an empty card here: the thing needs its picture, as in \"(ItemFile red_glove)\".");
    }

    /// <summary>A line that has no place between the options.</summary>
    protected virtual void DropHeadLine(LineComponent line)
    {
        if (line is LineItemDisplay itemDisplay)
            ItemDisplay = itemDisplay;
        else
            ScriptFaults.Warn(line, $"[Script] There should not be linetype '{line}' in the conditions part of a StartChoice block",
                HeadOnly);
    }

    /// <returns>The child at which the routes begin.</returns>
    protected int ReadHead()
    {
        for (var i = 0; i < LineChildren.Count; i++)
        {
            switch (LineChildren[i])
            {
                case LineChoiceLetter: return i;
                case LineTag tag: SetTag(tag); break;
                case LineDialogue dialogue: SetPromptLine(dialogue); break;
                case LineOption option:
                    option.CheckParams();
                    Options.Add(option);
                    break;
                case { IsRemark: true }: break;
                case var other: DropHeadLine(other); break;
            }
        }
        return 0;
    }

    protected void AddRoutes(int start)
    {
        Routes.AddRange(RouteBuilder.Build(LineChildren, start, Options, "Options"));
        Routes.ForEach(route => route.Parent = this);
    }

    private void Replay()
    {
        Director.CurChoiceID = Tag;
        Interpreter.FeedLinesAndFastComplete(steps);
    }

    private void End()
    {
        Director.OptionIndexRecorder.ForgetNextOptions(Tag);
        Options.ForEach(option => option.CanVisit = true);
        EndExecute();
    }
}
