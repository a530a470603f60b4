/// <summary>"*StartInsertOption rain" to "*EndInsertOption": one piece of an insert group.</summary>
public sealed class LineInsertOption : Line, IStartEnd
{
    private string command = "";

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

    public bool IsStart() => command == CommandConstants.START_INSERT_OPTION;

    public bool IsEnd() => command == CommandConstants.END_INSERT_OPTION;

    public LineGroup CreateLineGroup() => new LIneGroupInsertOption(this) { ChoiceName = ChoiceName };

    public override string ToString() => IsStart() ? $"*{command} {ChoiceName}" : "*" + command;
}
