/// <summary>"*StartNameInput" to "*EndNameInput": the reader names a character, page by page, until the name is confirmed.</summary>
public sealed class LineGroupNameInput(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupNameInput;

    /// <summary>Null when the name needs no confirmation.</summary>
    public LineGroupConfirm? lgConfirm { get; set; }

    public string CharName { get; set; } = "";

    public LineNameInputSetting? _FirstNameSetting { get; private set; }

    public LineNameInputSetting? _LastNameSetting { get; private set; }

    private bool ShouldRestart => lgConfirm is { ShouldRestart: true };

    public override void Execute()
    {
        AnalyticsUtility.InputNameStart(_FirstNameSetting?._defaultName ?? "", _LastNameSetting?._defaultName ?? "",
            Director.StoryCode, Director.ChapterIndex);
        DisplayManager.DisplayNameInputGroup(this);
        base.Execute();
    }

    public override void PreExitGroup()
    {
        DisplayManager.ClearTapAction();
        DisplayManager.EndNameInputGroup(IfStillHere(ShouldRestart ? Execute : base.PreExitGroup), ShouldRestart, CharName);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EmptyStage();
        screen.Open(this, OwnView.None);
    }

    public override void CloseOnScreen(FastCompleteResourceCache screen)
    {
        if (!ShouldRestart)
            screen.Close(this);
    }

    public override void PrepareResource() => DisplayManager.InstantDisplayNameInputGroup(this);

    public override bool FastPreExitGroup()
    {
        if (ShouldRestart)
        {
            Interpreter.FeedLines(LineChildren);
            return false;
        }
        return true;
    }

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            if (child is LineNameInputSetting { _isFirstName: true } first)
                _FirstNameSetting = first;
            else if (child is LineNameInputSetting { _isLastName: true } last)
                _LastNameSetting = last;
            else if (child is LineGroupConfirm confirmBlock)
                (lgConfirm, confirmBlock.CharName, confirmBlock.Belonging) = (confirmBlock, CharName, Type);
            else if (!child.IsRemark)
                ScriptFaults.Warn(child, "[Script] LineGroupLookChoice not in correct format!",
                    "A name input holds only \"#FirstName\", \"#LastName\" and a confirmation.");
        }
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [];
}
