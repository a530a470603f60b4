/// <summary>
/// Identifies a statement as ComputerSearch, distinct from the block type GroupComputerSearch.
/// </summary>
public sealed class LineComputerSearch : Line
{
    public override LineType Type => LineType.ComputerSearch;
}
