/// <summary>
/// Adds just the type ChangeSceneAnim to Line and passes at once.
/// </summary>
public sealed class LineChangeSceneAnim : Line
{
    public override LineType Type => LineType.ChangeSceneAnim;
}
