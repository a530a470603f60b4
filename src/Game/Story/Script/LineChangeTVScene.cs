/// <summary>
/// Adds just the type ChangeTVScene to Line and passes at once.
/// </summary>
public sealed class LineChangeTVScene : Line
{
    public override LineType Type => LineType.ChangeTVScene;
}
