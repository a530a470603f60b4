using System.Text.RegularExpressions;

namespace Fablet.Grammar;

/// <summary>
/// Key ids end a statement, whatever its form is: "*AddPopup (Title A friend) &lt;#POPUPTITLE_1&gt;". They are taken off before the
/// script is parsed, since no form has a place for them.
/// </summary>
public sealed partial class StatementKeyIDs
{
    private readonly Dictionary<int, List<string>> idsByLine = [];

    /// <param name="script">Is left without key ids.</param>
    public StatementKeyIDs(ref string script)
    {
        // Chapters as players get them have none.
        if (!script.Contains("<#"))
            return;
        var lines = script.Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            if (lines[i].TrimStart().StartsWith("//", StringComparison.Ordinal) || KeyIDs().Match(lines[i]) is not { Success: true } match)
                continue;
            idsByLine[i + 1] = [.. match.Groups[1].Value.Split(',')];
            lines[i] = lines[i][..match.Index];
        }
        script = string.Join('\n', lines);
    }

    /// <summary>Null when the statement has none.</summary>
    public List<string>? At(int lineNumber) => idsByLine.GetValueOrDefault(lineNumber);

    [GeneratedRegex(@"[ \t]*<#([^<>]*)>\s*$")]
    private static partial Regex KeyIDs();
}
