/// <summary>"B" alone on a line: here begins what follows from that option.</summary>
public sealed class LineChoiceLetter : TracelessLine
{
    public override LineType Type => LineType.ChoiceLetter;

    public string? ChoiceLetter { get; set; }

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        ChoiceLetter = ((FabletGrammar.Lchoice_letterContext)node).choice_letter().GetText();
    }

    public override void Execute()
    {
        if (Parent is not LineGroupRoute { Option: not null } route || route.LineChildren[0] != this)
            TellIdle();
        EndExecute();
    }

    /// <summary>For a letter that begins no route.</summary>
    public void TellIdle() => ScriptFaults.Warn(this, $"[Script] {this} begins no route", $"No route of a choice begins here: \"{this}\" does nothing.");

    public override string ToString() => ChoiceLetter ?? "";
}
