/// <summary>
/// Reports SearchView, so type checks can tell it from SearchText.
/// </summary>
public sealed class LineSearchView : Line
{
    public override LineType Type => LineType.SearchView;
}
