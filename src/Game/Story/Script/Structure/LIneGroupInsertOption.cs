/// <summary>One piece that the story can call by name.</summary>
public sealed class LIneGroupInsertOption(LineComponent? parent = null) : TracelessGroup(parent)
{
    public override LineType Type => LineType.GroupInsertOption;

    public string ChoiceName { get; set; } = "";
}
