using Quorvel;

/// <summary>"*StartGenderChoice" to "*EndGenderChoice": the reader chooses whether a character is a woman or a man.</summary>
public sealed class LineGroupGenderChoice(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupSexChoose;

    public string CharName { get; set; } = "";

    /// <summary>The question.</summary>
    public LineDialogue? PromptLine { get; private set; }

    /// <summary>A woman.</summary>
    public LineOption? YesOption { get; private set; }

    /// <summary>A man.</summary>
    public LineOption? NoOption { get; private set; }

    public string? Tag { get; private set; }

    public bool ShouldRestart { get; private set; }

    public override void Execute() => DisplayManager.DisplayGenderChoice(this);

    /// <summary>Records the reader's answer. The view that asked ends the block when it is closed.</summary>
    public void Answer(bool isFirst) =>
        Director.SDM.SetGenderChoice(CharName, isFirst ? CommandConstants.FEMALE : CommandConstants.MALE);

    public override void FastComplete() => ShouldRestart = Director.GetSavedChoiceDefaultNull(Tag) is not null;

    public override void PrepareResource() => FastComplete();

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineTag tag: Tag = tag.Tag; break;
                case LineDialogue dialogue: PromptLine = dialogue; break;
                case LineOption option when YesOption is null: YesOption = option; break;
                case LineOption option when NoOption is null: NoOption = option; break;
                default: CustomDebugControl.Assert(false, "[Script] Invalid element in Confirm block"); break;
            }
        }
        if (YesOption is null)
            throw new InvalidOperationException("there is nothing to answer with");
        CustomDebugControl.Assert(Tag is not null,
            $"[Script] 第一个选项为 '{YesOption}' 的*StartSexChoose下面需要有井号打点行，例如#Choice_STR1_something");
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [];
}
