/// <summary>"*StartInsertOption rain" to "*EndInsertOption": one piece of an insert group.</summary>
public sealed class LineInsertOption() : LineStartEnd(CommandConstants.START_INSERT_OPTION, CommandConstants.END_INSERT_OPTION)
{
    public override LineType Type => LineType.InsertOption;

    /// <summary>The name of the piece. Empty at its end.</summary>
    public string ChoiceName { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Linsert_optionContext)node;
        command = statement.insert_option().GetText();
        ChoiceName = statement.filename()?.GetText() ?? "";
    }

    public override LineGroup CreateLineGroup() => new LIneGroupInsertOption(this) { ChoiceName = ChoiceName };

    public override string ToString() => IsStart() ? $"*{command} {ChoiceName}" : "*" + command;
}
