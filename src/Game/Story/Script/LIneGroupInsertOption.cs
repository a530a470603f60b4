/// <summary>
/// A block that differs from a plain LineGroup just by its type.
/// </summary>
public sealed class LIneGroupInsertOption(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupInsertOption;
}
