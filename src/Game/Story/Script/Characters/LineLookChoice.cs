/// <summary>"*StartLookChoice Anna" to "*EndLookChoice": the reader dresses a character, step by step.</summary>
public sealed class LineLookChoice : Line, IStartEnd
{
    private string command = "";
    private string characterName = CommandConstants.MC;

    public override LineType Type => LineType.LookChoice;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Llook_choiceContext)node;
        command = statement.look_choice().GetText();
        characterName = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public bool IsStart() => command == CommandConstants.START_LOOK_CHOICE;

    public bool IsEnd() => command == CommandConstants.END_LOOK_CHOICE;

    public LineGroup CreateLineGroup() => new LineGroupLookChoice(this) { CharName = characterName };

    public override string ToString() => IsStart() ? $"*{command} {characterName}" : "*" + command;
}
