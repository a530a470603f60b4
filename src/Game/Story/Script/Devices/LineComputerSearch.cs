/// <summary>"*AddComputerSearch Anna" to "*RemoveComputerSearch": the main character searches the net, or who is named.</summary>
public sealed class LineComputerSearch() : LineStartEnd(CommandConstants.ADD_COMPUTER_SEARCH, CommandConstants.REMOVE_COMPUTER_SEARCH)
{
    private string userID = CommandConstants.MC;

    public override LineType Type => LineType.ComputerSearch;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lcomputer_searchContext)node;
        command = statement.computer_search().GetText();
        userID = statement.name()?.GetText() ?? CommandConstants.MC;
    }

    public override LineGroup CreateLineGroup() => new LineGroupComputerSearch(this) { UserID = userID };

    public override string ToString() => $"*{command} {userID}";
}
