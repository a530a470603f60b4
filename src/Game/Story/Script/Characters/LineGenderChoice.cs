/// <summary>"*StartGenderChoice Leo" to "*EndGenderChoice".</summary>
public sealed class LineGenderChoice : Line, IStartEnd
{
    private string command = "";
    private string characterName = CommandConstants.MC;

    public override LineType Type => LineType.SexChoose;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lgender_choiceContext)node;
        command = statement.gender_choice().GetText();
        characterName = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public bool IsStart() => command == CommandConstants.START_GENDERCHOICE;

    public bool IsEnd() => command == CommandConstants.END_GENDERCHOICE;

    public LineGroup CreateLineGroup() => new LineGroupGenderChoice(this) { CharName = characterName };

    public override string ToString() => "*" + command;
}
