/// <summary>"*StartLookChoice" to "*EndLookChoice": the reader dresses a character step by step, until the look is confirmed.</summary>
public sealed class LineGroupLookChoice(LineComponent? parent = null) : LineGroup(parent)
{
    private LineGroupConfirm? confirm;

    public override LineType Type => LineType.GroupLookChoice;

    public List<LineGroupAppearanceChoice> AppearanceChoices { get; } = [];

    public string CharName { get; set; } = "";

    private bool ShouldRestart => confirm is { ShouldRestart: true };

    public override void Execute() => DisplayManager.InitLookChoice(this, IfStillHere(base.Execute));

    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        DisplayManager.EndLookChoice(IfStillHere(ShouldRestart ? Execute : base.PreExitGroup), ShouldRestart, CharName);
    }

    /// <summary>Begins again from anywhere inside the block.</summary>
    public void ReStartLookChoice()
    {
        Interpreter.PopNormalGroup();
        DisplayManager.ClearTapAction();
        DisplayManager.EndLookChoice(Execute, shouldRestart: true, CharName);
    }

    public override void FastComplete()
    {
        DisplayManager.InstantInitLookChoice(this);
        base.FastComplete();
    }

    public override void FastCompleteWithOption(IReadOnlyList<object> param)
    {
        DisplayManager.InstantInitLookChoice(this);
        base.FastCompleteWithOption(param);
    }

    public override bool FastPreExitGroup()
    {
        DisplayManager.InstantEndLookChoice(null, ShouldRestart);
        if (!ShouldRestart)
            return true;
        DisplayManager.InstantInitLookChoice(this);
        Interpreter.FeedLines(LineChildren);
        return false;
    }

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineGroupAppearanceChoice choice:
                    AppearanceChoices.Add(choice);
                    choice.Index = AppearanceChoices.Count;
                    choice.CharName = CharName;
                    choice.RegisterRestartLookChoice(ReStartLookChoice);
                    break;
                case LineGroupConfirm confirmBlock:
                    confirm = confirmBlock;
                    confirm.CharName = CharName;
                    confirm.Belonging = Type;
                    break;
                case LineGroupGenderChoice gender:
                    gender.CharName = CharName;
                    break;
                default:
                    ScriptFaults.Warn(child, "[Script] LineGroupLookChoice not in correct format!",
                        "A look choice holds only what the reader chooses from, and a confirmation.");
                    break;
            }
        }
    }
}
