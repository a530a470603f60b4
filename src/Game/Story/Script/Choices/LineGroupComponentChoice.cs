/// <summary>"*StartComponentChoice" to "*EndComponentChoice": a choice without a prompt, offered inside a panel.</summary>
public sealed class LineGroupComponentChoice(LineComponent? parent = null) : LineGroupChoice(parent)
{
    public override LineType Type => LineType.GroupComponentChoice;

    public override void CheckNull()
    {
        if (TagLine is null)
            ScriptFaults.Warn(this, $"[Script] {TextLineCount} 的下面需要有井号打点行", ScriptFaults.NeedsTag);
    }

    public override void SetTag(LineTag line)
    {
        if (TagLine is not null)
            ScriptFaults.Warn(line, $"[Script] 有多余打点行在 {TextLineCount}", ScriptFaults.SecondTag);
        TagLine = line;
    }

    public override void SetPromptLine(LineDialogue line) { }
}
