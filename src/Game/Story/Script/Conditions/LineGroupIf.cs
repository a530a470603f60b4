/// <summary>"*If" to "*Endif": the first branch whose condition is met is read. Its letter is saved, so that a replay takes it again.</summary>
public sealed class LineGroupIf(LineComponent? parent = null) : TracelessGroup(parent)
{
    /// <summary>For a visit that reads nothing. No branch can have it, not even one that the writer adds later.</summary>
    private const string NoBranch = "-";

    public override LineType Type => LineType.GroupIf;

    /// <summary>The statements "If" and "Elseif", one for each conditional branch.</summary>
    public List<LineIf> LineIfs { get; } = [];

    /// <summary>Null without such a branch.</summary>
    public LineIf? LineElse { get; private set; }

    /// <summary>Always null: the end of a block is no part of it.</summary>
    public LineIf? LineEndIf { get; set; }

    /// <summary>Lettered "A", "B", "C" by their order.</summary>
    public List<LineGroupRoute> Routes { get; } = [];

    /// <summary>Empty when the writer forgot it.</summary>
    public string Tag { get; set; } = "";

    /// <summary>Blocks without a tag must not mix up their letters, nor lose them when other lines come and go.</summary>
    private string SavedAs => Tag != "" ? Tag
        : $"If_{Condition}_{Interpreter.AllOf<LineGroupIf>().TakeWhile(block => block != this).Count(block => block.Tag == "" && block.Condition == Condition)}";

    private string? Condition => LineIfs[0].Condition;

    /// <summary>Null when no condition is met and there is no "Else".</summary>
    public LineGroupRoute? GetTargetRoute()
    {
        var index = LineIfs.FindIndex(branch => ANTLRUtility.HasMetCondition(branch.Condition));
        if (index >= 0)
            return Routes[index];
        return LineElse is not null ? Routes[^1] : null;
    }

    public override void Execute()
    {
        var route = GetTargetRoute();
        Director.SaveChoice(SavedAs, route?.ChoiceLetter ?? NoBranch);
        if (route is not null)
            route.Execute();
        else
            EndExecute();
    }

    /// <summary>The conditions decide about a new block. Older versions saved nothing for a visit that read nothing, nor for blocks without a tag.</summary>
    public override void FastComplete() =>
        FastComplete(Director.GetSavedChoiceDefaultNull(SavedAs) ?? Director.OptionIndexRecorder.TakeUnasked(SavedAs,
            (Tag == "" || Interpreter.MeetsNewQuestions ? GetTargetRoute()?.ChoiceLetter : null) ?? NoBranch));

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        if (param.FirstOrDefault() is LineGroupRoute route)
            FastComplete(Director.OptionIndexRecorder.TakeUnasked(SavedAs, route.ChoiceLetter!));
    }

    public override void OrganizeGroup()
    {
        AddRoute(this);
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineIf branch:
                    if (LineElse is not null)
                        ScriptFaults.Warn(branch, "[Script] Something wrong with If statement",
                            "After \"*Else\" comes no other branch: it is mixed up with this one.");
                    if (branch.IsElse)
                        LineElse = branch;
                    else
                        LineIfs.Add(branch);
                    AddRoute(branch);
                    break;
                default:
                    if (child is LineTag { Tag: { } tag } && Tag == "")
                        Tag = tag;
                    Routes[^1].AddComponent(child);
                    break;
            }
        }
        ValidationLineGroup.ValidateLineGroupIf(this);
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [.. Routes];

    private void FastComplete(string letter) => Routes.Find(route => route.ChoiceLetter == letter)?.FastComplete();

    private void AddRoute(LineComponent beginning) =>
        Routes.Add(new LineGroupRoute(beginning) { ChoiceLetter = StoryUtility.ConvertIndexToChoiceLetter(Routes.Count) });
}
