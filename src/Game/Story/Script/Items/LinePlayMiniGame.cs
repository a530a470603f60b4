/// <summary>"*StartPlayMiniGame SearchGame_1 attic" to "*EndPlayMiniGame": the game and its number, then its scene.</summary>
public sealed class LinePlayMiniGame : Line, IStartEnd
{
    private string command = "";
    private string miniGame = "";
    private string source = "";

    public override LineType Type => LineType.PlayMiniGame;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LminiGameContext)node;
        command = statement.play_MiniGame().GetText();
        miniGame = statement.miniGame().GetText();
        source = statement.source().GetText();
    }

    public bool IsStart() => command == CommandConstants.START_PLAY_MINIGAME;

    public bool IsEnd() => command == CommandConstants.END_PLAY_MINIGAME;

    public LineGroup CreateLineGroup() => new LineGroupPlayMiniGame(this) { ParseString = miniGame, Prefab = source };

    public override string ToString() => $"*{command} {miniGame} {source}";
}
