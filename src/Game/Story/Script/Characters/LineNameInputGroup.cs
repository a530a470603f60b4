/// <summary>"*StartNameInput Leo" to "*EndNameInput": the reader enters a first and a last name and confirms them.</summary>
public sealed class LineNameInputGroup() : LineStartEnd(CommandConstants.START_NAME_INPUT, CommandConstants.END_NAME_INPUT)
{
    private string characterName = CommandConstants.MC;

    public override LineType Type => LineType.NameInputGroup;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lname_input_groupContext)node;
        command = statement.name_input_group().GetText();
        characterName = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public override LineGroup CreateLineGroup() => new LineGroupNameInput(this) { CharName = characterName };

    public override string ToString() =>
        IsStart() && characterName != CommandConstants.MC ? $"*{command} {characterName}" : "*" + command;
}
