/// <summary>"*StartComponentDisplay" to "*EndComponentDisplay": a panel that shows something and may ask about it.</summary>
public sealed class LineComponentDisplay() : LineStartEnd(CommandConstants.START_COMPONENT_DISPLAY, CommandConstants.END_COMPONENT_DISPLAY)
{
    public override LineType Type => LineType.ComponentDisplay;

    /// <summary>The statement has no parameters so far.</summary>
    public OrderedDictionary<string, string> Params { get; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        command = ((FabletGrammar.Lcomponent_displayContext)node).component_display().GetText();
    }

    public override LineGroup CreateLineGroup() => new LineGroupComponentDisplay(this) { ComponentDisplayParamDict = Params };
}
