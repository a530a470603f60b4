/// <summary>"*StartComponentDisplay" to "*EndComponentDisplay": a panel that shows something and may ask about it.</summary>
public sealed class LineComponentDisplay : Line, IStartEnd
{
    private string command = "";

    public override LineType Type => LineType.ComponentDisplay;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lcomponent_displayContext)node).component_display().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_COMPONENT_DISPLAY;

    public bool IsEnd() => command == CommandConstants.END_COMPONENT_DISPLAY;

    public LineGroup CreateLineGroup() => new LineGroupComponentDisplay(this);

    public override string ToString() => "*" + command;
}
