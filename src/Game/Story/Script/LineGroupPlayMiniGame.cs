/// <summary>
/// Reports GroupPlayMiniGame, whereas the statements LinePlayMiniGame and LineEndPlayMiniGame
/// report PlayMiniGame.
/// </summary>
public sealed class LineGroupPlayMiniGame(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupPlayMiniGame;
}
