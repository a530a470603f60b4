using Quorvel;

/// <summary>"*StartComponentChoice" to "*EndComponentChoice": a choice without a prompt, offered inside a panel.</summary>
public sealed class LineGroupComponentChoice(LineComponent? parent = null) : LineGroupChoice(parent)
{
    public override LineType Type => LineType.GroupComponentChoice;

    protected override void CheckNull() => CustomDebugControl.Assert(TagLine is not null, $"[Script] {TextLineCount} 的下面需要有井号打点行");

    protected override void SetTag(LineTag line)
    {
        CustomDebugControl.Assert(TagLine is null, $"[Script] 有多余打点行在{TextLineCount}");
        TagLine = line;
    }

    protected override void SetPromptLine(LineDialogue line) { }
}
