/// <summary>"*StartPlayMiniGame SearchGame_1 attic" to "*EndPlayMiniGame": the game and its number, then its scene.</summary>
public sealed class LinePlayMiniGame() : LineStartEnd(CommandConstants.START_PLAY_MINIGAME, CommandConstants.END_PLAY_MINIGAME)
{
    private string miniGame = "";
    private string source = "";

    public override LineType Type => LineType.PlayMiniGame;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LminiGameContext)node;
        // LineStartEnd compares this word in IsStart and IsEnd, so it has to be read before either
        // is asked.
        command = statement.play_MiniGame().GetText();
        miniGame = statement.miniGame().GetText();
        source = statement.source().GetText();
    }

    /// <summary>
    /// Call it after Init: before that, the game and the scene are still empty strings.
    /// </summary>
    public override LineGroup CreateLineGroup() => new LineGroupPlayMiniGame(this) { _parseString = miniGame, _prefab = source };

    public override string ToString() => $"*{command} {miniGame} {source}";
}
