/// <summary>
/// Shares its type with LineEndPlayMiniGame; test the class to separate them.
/// </summary>
public sealed class LinePlayMiniGame : Line
{
    public override LineType Type => LineType.PlayMiniGame;
}
