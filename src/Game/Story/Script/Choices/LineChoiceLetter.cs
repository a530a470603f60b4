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

    public override string ToString() => ChoiceLetter ?? "";
}
