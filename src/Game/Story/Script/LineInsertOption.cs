/// <summary>
/// Reports InsertOption, a type separate from the Option of LineOption.
/// </summary>
public sealed class LineInsertOption : Line
{
    public override LineType Type => LineType.InsertOption;
}
