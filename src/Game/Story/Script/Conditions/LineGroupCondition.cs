using Quorvel;

/// <summary>
/// "*StartCondition" to "*EndCondition": written like a choice, but the first option whose condition is met decides, not the reader.
/// Its letter is saved, so that a replay takes it again.
/// </summary>
public sealed class LineGroupCondition(LineComponent? parent = null) : TracelessGroup(parent)
{
    public override LineType Type => LineType.GroupCondition;

    public List<LineOption> Conditions { get; } = [];

    public List<LineGroupRoute> Routes { get; private set; } = [];

    public string? Tag { get; set; }

    /// <summary>Empty when no condition is met.</summary>
    public string GetConditionLetter() =>
        Conditions.Find(option => ANTLRUtility.HasMetCondition(option.Condition, option))?.ChoiceLetter ?? "";

    /// <summary>The first route for a letter that has none.</summary>
    public LineGroupRoute GetTargetRoute(string letter)
    {
        if (Routes.Find(route => route.ChoiceLetter == letter) is { } found)
            return found;
        LogUtil.Error("Target Letter should be A,B,C..., should not be: " + letter);
        return Routes[0];
    }

    public override void Execute()
    {
        var route = Decide();
        Director.SaveChoice(Tag, route.ChoiceLetter!);
        StoryUtility.TrackTagEvent(Tag);
        route.Execute();
    }

    /// <summary>Without a tag nothing is saved: the conditions decide again, as they do about a new block.</summary>
    public override void FastComplete() =>
        (Tag is null ? Decide() : GetTargetRoute(Director.GetSavedChoice(Tag, () => Decide().ChoiceLetter!))).FastComplete();

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        if (param.FirstOrDefault() is not LineGroupRoute { Option.ChoiceLetter: { } letter })
            return;
        if (Tag is not null)
            Director.OptionIndexRecorder.TakeUnasked(Tag, letter);
        GetTargetRoute(letter).FastComplete();
    }

    public override void OrganizeGroup()
    {
        var start = 0;
        for (var i = 0; i < LineChildren.Count && LineChildren[i] is not LineChoiceLetter; i++)
        {
            start = i + 1;
            switch (LineChildren[i])
            {
                case LineTag tag: SetTag(tag); break;
                case LineOption option:
                    option.SetCondition();
                    Conditions.Add(option);
                    break;
                case { IsRemark: true }: break;
                case var other:
                    ScriptFaults.Warn(other, $"[Script] There should not be linetype '{other}' in the conditions part of a StartCondition block",
                        "Before the first route, a condition block holds only its tag and its options. This is left out.");
                    break;
            }
        }
        // The letters tell what belongs together: a condition that came later, with the next letter, may have to decide first.
        var letters = LineChildren.OfType<LineChoiceLetter>().Select(static line => line.ChoiceLetter).ToList();
        Routes = RouteBuilder.Build(LineChildren, start,
            [.. Conditions.OrderBy(option => letters.IndexOf(option.ChoiceLetter) is >= 0 and var place ? place : letters.Count)], "Conditions", inAnyOrder: true);
        CheckNull();
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [.. Routes];

    /// <summary>Tells the writer what the block lacks.</summary>
    public void CheckNull()
    {
        if (Tag is null)
            ScriptFaults.Warn(this, $"[Script] 第一个选项为 '{Conditions[0]}' 的*StartCondition下面需要有井号打点行，例如#Condition_STR1_something",
                ScriptFaults.NeedsTag);
    }

    public void SetTag(LineTag line)
    {
        if (Tag is not null)
            ScriptFaults.Warn(line, "[Script] 有多于一个打点行在 *StartCondition - EndCondition block", ScriptFaults.SecondTag);
        Tag = line.Tag;
    }

    private LineGroupRoute Decide() => GetTargetRoute(GetConditionLetter());
}
