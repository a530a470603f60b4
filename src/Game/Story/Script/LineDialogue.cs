/// <summary>What somebody says, thinks or tells.</summary>
public sealed class LineDialogue : Line
{
    public override LineType Type => LineType.Dialogue;

    /// <summary>"MC", "Narrator", "Tutorial" or a character of the story.</summary>
    public string IDName { get; set; } = "";
}
