/// <summary>
/// Reports SearchText, a type distinct from SearchView and ComputerSearch.
/// </summary>
public sealed class LineSearchText : Line
{
    public override LineType Type => LineType.SearchText;
}
