/// <summary>"*EndPlayMiniGame".</summary>
public sealed class LineEndPlayMiniGame : TracelessLine, IStartEnd
{
    public override LineType Type => LineType.PlayMiniGame;

    public bool IsStart() => false;

    public bool IsEnd() => true;

    public LineGroup CreateLineGroup() => throw new InvalidOperationException("The end of a mini-game opens no block.");

    public override string ToString() => "*" + CommandConstants.END_PLAY_MINIGAME;
}
