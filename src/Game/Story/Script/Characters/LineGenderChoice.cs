/// <summary>"*StartGenderChoice Leo" to "*EndGenderChoice".</summary>
public sealed class LineGenderChoice() : LineStartEnd(CommandConstants.START_GENDERCHOICE, CommandConstants.END_GENDERCHOICE)
{
    private string characterName = CommandConstants.MC;

    public override LineType Type => LineType.SexChoose;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lgender_choiceContext)node;
        command = statement.gender_choice().GetText();
        characterName = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public override LineGroup CreateLineGroup() => new LineGroupGenderChoice(this) { CharName = characterName };
}
