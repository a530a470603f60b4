/// <summary>"*StartComponentChoice" to "*EndComponentChoice": a choice inside a component display.</summary>
public sealed class LineComponentChoice() : LineStartEnd(CommandConstants.START_COMPONENT_CHOICE, CommandConstants.END_COMPONENT_CHOICE)
{
    public override LineType Type => LineType.ComponentChoice;

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lcomponent_choiceContext)node;
        command = statement.component_choice().GetText();
        Params = ANTLRUtility.ReadParams(statement.component_choice_params());
    }

    public override LineGroup CreateLineGroup() => new LineGroupComponentChoice(this) { ChoiceParamDict = Params };

    public override string ToString() =>
        IsStart() ? $"*{command} {ANTLRUtility.ConvertLineParamDictionaryToString(Params)}".TrimEnd() : "*" + command;
}
