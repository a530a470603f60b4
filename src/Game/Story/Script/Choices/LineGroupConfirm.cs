using Quorvel;

/// <summary>"*StartConfirm" to "*EndConfirm": asks whether a look or a name is right. A "no" makes the block around it begin again.</summary>
public sealed class LineGroupConfirm(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupConfirm;

    /// <summary>The question.</summary>
    public LineDialogue? PromptLine { get; private set; }

    public LineOption? YesOption { get; private set; }

    public LineOption? NoOption { get; private set; }

    public bool ShouldRestart { get; set; } = true;

    /// <summary>Set by the block around.</summary>
    public string CharName { get; set; } = "";

    public string? Tag { get; private set; }

    /// <summary>What kind of block this one stands in; it decides how the question looks.</summary>
    public LineType Belonging { get; set; }

    public override void Execute()
    {
        if (Belonging is LineType.GroupNameInput or LineType.GroupLookChoice)
        {
            DisplayManager.DisplayConfirm(this);
            return;
        }
        CustomDebugControl.LogError($"[Script] The Confirm block at line {TextLineCount} asks about nothing and is passed over");
        EndExecute();
    }

    /// <summary>Records the reader's answer. The view that asked ends the block when it is closed.</summary>
    public void Answer(bool isYes)
    {
        ShouldRestart = !isYes;
        Director.SDM.SetOption(Tag, CommandConstants.CHOICE_LETTERS[isYes ? 0 : 1]);
    }

    public override void FastComplete() => ShouldRestart = Director.GetSavedChoice(Tag) == CommandConstants.CHOICE_LETTERS[1];

    public override void FastCompleteWithOption(IReadOnlyList<object> param) => FastComplete();

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineTag tag:
                    CustomDebugControl.Assert(Tag is null, "[Script] 有多于一个打点行在 *StartConfirm - EndConfirm block");
                    Tag = tag.Tag;
                    break;
                case LineDialogue dialogue:
                    CustomDebugControl.Assert(PromptLine is null, "[Script] 有多于一个提示行在 *StartChoice - EndChoice block");
                    PromptLine = dialogue;
                    break;
                case LineOption option when YesOption is null:
                    YesOption = option;
                    break;
                case LineOption option when NoOption is null:
                    NoOption = option;
                    break;
                default:
                    CustomDebugControl.Assert(false, "[Script] Invalid element in Confirm block");
                    break;
            }
        }
        if (YesOption is null)
            throw new InvalidOperationException("there is nothing to answer with");
        CustomDebugControl.Assert(Tag is not null,
            $"[Script] 第一个选项为 '{YesOption}' 的*StartConfirm下面需要有井号打点行，例如#Choice_STR1_something");
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [];
}
