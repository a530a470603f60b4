/// <summary>"*StartLookChoice Anna" to "*EndLookChoice": the reader dresses a character, step by step.</summary>
public sealed class LineLookChoice() : LineStartEnd(CommandConstants.START_LOOK_CHOICE, CommandConstants.END_LOOK_CHOICE)
{
    private string characterName = CommandConstants.MC;

    public override LineType Type => LineType.LookChoice;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Llook_choiceContext)node;
        command = statement.look_choice().GetText();
        characterName = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public override LineGroup CreateLineGroup() => new LineGroupLookChoice(this) { CharName = characterName };

    public override string ToString() => IsStart() ? $"*{command} {characterName}" : "*" + command;
}
