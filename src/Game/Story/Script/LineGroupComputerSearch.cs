/// <summary>
/// Reports GroupComputerSearch, while the single statement LineComputerSearch reports
/// ComputerSearch.
/// </summary>
public sealed class LineGroupComputerSearch(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupComputerSearch;
}
