/// <summary>"*StartHairChoice" to "*EndHairChoice" and the like: one step of dressing a character. Written like a choice.</summary>
public sealed class LineGroupAppearanceChoice(LineComponent? parent = null) : LineGroup(parent)
{
    private readonly LineGroupMultiRoute multiRoute = new();
    private List<LineComponent> steps = [];
    private LineTag? tagLine;
    private LineGroupAppearanceOptions? optionsStep;

    public override LineType Type => LineType.GroupAppearanceChoice;

    public List<LineOption> Options { get; } = [];

    /// <summary>None when nothing follows from the options.</summary>
    public List<LineGroupRoute> Routes { get; } = [];

    /// <summary>"face", "hair", "outfit", "wholebody", "multi", "pet" or "accessory".</summary>
    public string LookPart { get; set; } = "";

    public string CharName { get; set; } = "";

    /// <summary>The place in the look choice around, counted from 1; 0 outside one.</summary>
    public int Index { get; set; }

    public string AcessoryPart { get; set; } = "";

    public string AcessoryScale { get; set; } = "";

    public string Tag => tagLine?.Tag ?? "";

    public bool IsFirst => Index == 1;

    /// <summary>The last face stands for the character's other gender: whoever takes it chooses again.</summary>
    public bool EndsWithOtherGender => LookPart == CharacterRuntimeConstants.Face && CharName != CommandConstants.MC
        && Director.CanChooseGender && Director.SDM.GenderContians(CharName);

    public bool IsLast => Parent is LineGroupLookChoice look && Index == look.AppearanceChoices.Count;

    /// <summary>Begins the look choice around from its first step; null outside one.</summary>
    public Action? _RestartCall { get; private set; }

    public void RegisterRestartLookChoice(Action callback) => _RestartCall = callback;

    public override void Execute()
    {
        if (Index == 0)
            ScriptFaults.Report(this, "[Script] An appearance choice dresses nobody",
                "This choice dresses nobody. It belongs between \"*StartLookChoice Anna\" and \"*EndLookChoice\".");
        Director.CurChoiceID = Tag;
        AnalyticsUtility.StartStoryChoice(Director.StoryCode, Tag, Director.ChapterIndex);
        Interpreter.FeedLinesAndExecute(steps);
    }

    /// <summary>Offers this step again, after the reader has switched the character's gender in it.</summary>
    public void RestartLookChoice()
    {
        DisplayManager.CharManager.ClearCharacter(CharName);
        DisplayManager.CharManager.InstantHideAllCharacters();
        Interpreter.PopStack();
        Interpreter.FeedLinesAndExecute(steps);
    }

    public override void PreExitGroup()
    {
        Leave();
        EndExecute();
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    public override void FastComplete()
    {
        var letter = Director.GetSavedChoice(Tag);
        while (EndsWithOtherGender && letter == Options[^1].ChoiceLetter && Director.GetSavedChoiceDefaultNull(Tag) is { } next)
            letter = next;
        Replay(letter);
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        if (param.FirstOrDefault() is LineGroupRoute { ChoiceLetter: { } letter })
            Replay(Director.OptionIndexRecorder.TakeUnasked(Tag, letter));
        else
            FastComplete();
    }

    public override bool FastPreExitGroup()
    {
        Leave();
        return true;
    }

    public override void OrganizeGroup()
    {
        var current = new LineGroupRoute(this);
        var isInRoutes = false;
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineTag tag: SetTag(tag); break;
                case LineOption option:
                    option.CheckParams();
                    option.AccessoryPart = AcessoryPart;
                    Options.Add(option);
                    continue;
                case LineChoiceLetter when RouteBuilder.BeginsNextRoute(child):
                    if (Routes.Count + 1 < Options.Count)
                    {
                        Close(current);
                        current = new LineGroupRoute(Options[Routes.Count]);
                    }
                    else
                        RouteBuilder.ReportSurplus(child, "Options", Options.Count, Routes.Count + 1);
                    isInRoutes = true;
                    break;
                case LineChoiceLetter when !isInRoutes:
                    current = new LineGroupRoute(Options.FirstOrDefault());
                    isInRoutes = true;
                    break;
            }
            if (isInRoutes)
                current.AddComponent(child);
        }
        if (current.LineChildren.Count > 0)
            Close(current);
        Routes.ForEach(multiRoute.AddRouteGroup);

        if (Options.Count == 0)
            throw new InvalidOperationException("This block has no options.");
        CheckNull();
        if (tagLine is null)
            throw new InvalidOperationException(ScriptFaults.NeedsTag);
        if (Routes.Count > 0)
            RouteBuilder.CheckLetters(Routes, Options, "Options");
        optionsStep = new LineGroupAppearanceOptions(this);
        steps = [optionsStep, tagLine, multiRoute];
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [.. Routes];

    /// <summary>Tells the writer what the block lacks.</summary>
    public void CheckNull()
    {
        if (tagLine is null)
            ScriptFaults.Warn(this, $"[Script] 第一个选项为 '{Options[0]}' 的*StartAppearanceChoice下面需要有井号打点行，例如#Choice_STR1_something",
                ScriptFaults.NeedsTag);
        if (LookPart == CharacterRuntimeConstants.WholeBody && Options.Find(static option => option.CostAmount > 0) is { } priced)
            ScriptFaults.Warn(priced, "[Script] A whole look has a price",
                "Readers get this for nothing: whole looks have no price. \"*StartMultiChoice\" offers the same for diamonds.");
    }

    public void SetTag(LineTag line)
    {
        if (tagLine is not null)
            ScriptFaults.Warn(line, "[Script] 不能有多于一个井号打点在 *StartAppearanceChoice - EndAppearanceChoice block", ScriptFaults.SecondTag);
        tagLine = line;
    }

    private void Close(LineGroupRoute route)
    {
        route.OrganizeGroup();
        Routes.Add(route);
    }

    private void Replay(string letter)
    {
        Director.CurChoiceID = Tag;
        var index = StoryUtility.ConvertChoiceLetterToIndex(letter);
        if (LookPart == CharacterRuntimeConstants.Pet)
        {
            index = Math.Clamp(index, 0, Options.Count - 1);
            Director.SDM.SetAttribute(CharName, Options[index].FileName ?? "");
        }
        DisplayManager.CharManager.InstantChangeLook(this, index);
        optionsStep!.FastCompleteChoice(index);
        Interpreter.FeedLinesAndFastComplete(steps);
    }

    private void Leave()
    {
        Director.CurChoiceID = "";
        StoryUtility.SaveClosetData(CharName);
        DisplayManager.EndAppearanceChoice();
    }
}
