/// <summary>"*NameInput (Anna) Annie": asks for the whole name of a character.</summary>
public sealed class LineNameInput : Line
{
    public override LineType Type => LineType.NameInput;

    public string DefaultName { get; set; } = "";
}
