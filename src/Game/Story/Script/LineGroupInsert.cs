/// <summary>
/// Reports GroupInsert and leaves the running and replay of its children to LineGroup.
/// </summary>
public sealed class LineGroupInsert(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupInsert;

    public void OpenInsertOption(string choiceName) { }

    public void InstantOpenInsertOption(string choiceName) { }
}
