/// <summary>
/// Shares the type PlayMiniGame with LinePlayMiniGame, so BeginsLike treats both alike.
/// </summary>
public sealed class LineEndPlayMiniGame : Line
{
    public override LineType Type => LineType.PlayMiniGame;
}
