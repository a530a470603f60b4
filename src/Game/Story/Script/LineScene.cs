/// <summary>"*Scene (Position Left) room".</summary>
public sealed class LineScene : Line
{
    public override LineType Type => LineType.Scene;

    public string SceneName { get; set; } = "";

    /// <summary>
    /// Holds the zero value of SceneSwitchType until a caller assigns another.
    /// </summary>
    public SceneSwitchType SwitchType { get; set; }
}
