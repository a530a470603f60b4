/// <summary>Finds a word in the nodes of a block, and in what is inside of them.</summary>
public sealed class JumpMenuSearchLineAssistant(List<LineComponent> lines)
{
    private string lastText = "";
    private int _startIndex = -1;

    public bool IsNewSearch(string text) => text != lastText;

    /// <summary>The same word goes on behind its last match, a new one behind the reader's place; both come round to the beginning. -1 = nowhere.</summary>
    public int GetNextIndexOfSearchText(string text, int curIndex)
    {
        if (IsNewSearch(text))
            (lastText, _startIndex) = (text, curIndex);
        for (var i = 1; i <= lines.Count; i++)
        {
            var index = (_startIndex + i) % lines.Count;
            if (ContainsSearchText(lines[index], text))
                return _startIndex = index;
        }
        return -1;
    }

    public bool ContainsSearchText(LineComponent line, string text) =>
        Has(line, text) || line is LineGroup group && FindLineInGroup(group, text);

    public bool FindLineInGroup(LineGroup group, string text) => group.LineChildren.Exists(child =>
        child is LineGroup inner ? FindLineInGroup(inner, text) : Has(child, text));

    private static bool Has(LineComponent line, string text) => Folded(line.Text).Contains(Folded(text), StringComparison.Ordinal);

    /// <summary>Statements show without their blanks, and texts have the apostrophe of books.</summary>
    private static string Folded(string text) => text.Replace(" ", "").Replace('’', '\'');
}
