/// <summary>A question about a character, with two answers. The view that asks ends the block when it is closed.</summary>
public abstract class LineGroupQuestion(LineComponent? parent) : LineGroup(parent)
{
    /// <summary>Also set by a look choice or a name input around.</summary>
    public string CharName { get; set; } = "";

    /// <summary>The question.</summary>
    public LineDialogue? PromptLine { get; set; }

    public LineOption? YesOption { get; set; }

    public LineOption? NoOption { get; set; }

    public string? Tag { get; set; }

    /// <summary>The statement that opens the block, as the log calls it.</summary>
    protected abstract string Command { get; }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    public override void OrganizeGroup()
    {
        foreach (var child in LineChildren)
        {
            switch (child)
            {
                case LineTag tag: SetTag(tag); break;
                case LineDialogue dialogue: SetPromptLine(dialogue); break;
                case LineOption option when YesOption is null: YesOption = option; break;
                case LineOption option when NoOption is null: NoOption = option; break;
                case { IsRemark: true }: break;
                default:
                    ScriptFaults.Warn(child, "[Script] Invalid element in Confirm block",
                        "There is place for a tag, a question and two answers only. This is left out.");
                    break;
            }
        }
        if (YesOption is null)
            throw new InvalidOperationException("There is nothing to answer with: two options are missing.");
        CheckNull();
        OrganizeLogic();
    }

    public override void OrganizeLogic() => LineChildrenLogic = [];

    /// <summary>Tells the writer what the block lacks.</summary>
    public void CheckNull()
    {
        if (Tag is null)
            ScriptFaults.Warn(this, $"[Script] 第一个选项为 '{YesOption}' 的*{Command}下面需要有井号打点行，例如#Choice_STR1_something",
                ScriptFaults.NeedsTag);
    }

    public virtual void SetTag(LineTag line) => Tag = line.Tag;

    public virtual void SetPromptLine(LineDialogue line) => PromptLine = line;
}
