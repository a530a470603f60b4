/// <summary>"*StartLookChoice" to "*EndLookChoice": the reader dresses a character step by step, until the look is confirmed.</summary>
public sealed class LineGroupLookChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupLookChoice;

    /// <summary>Null when the look needs no confirmation.</summary>
    public LineGroupConfirm? lgConfirm { get; set; }

    /// <summary>Null when the reader doesn't choose the gender here.</summary>
    public LineGroupGenderChoice? lgGender { get; set; }

    public List<LineGroupAppearanceChoice> AppearanceChoices { get; } = [];

    public string CharName { get; set; } = "";

    private bool ShouldRestart => lgConfirm is { ShouldRestart: true };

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

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.TakeStage();

    /// <summary>Whoever spoke meanwhile goes, too.</summary>
    public override void CloseOnScreen(FastCompleteResourceCache screen) => screen.TakeStage();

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
                    (lgConfirm, confirmBlock.CharName, confirmBlock.Belonging) = (confirmBlock, CharName, Type);
                    break;
                case LineGroupGenderChoice gender:
                    (lgGender, gender.CharName) = (gender, CharName);
                    break;
                case { IsRemark: true }: break;
                default:
                    ScriptFaults.Warn(child, "[Script] LineGroupLookChoice not in correct format!",
                        "A look choice holds only what the reader chooses from, and a confirmation.");
                    break;
            }
        }
    }
}
