using System.Text.RegularExpressions;
using Fablet.Grammar;

namespace Fablet.Content;

/// <summary>
/// Names in a chapter that lead nowhere: who says something with a face that isn't drawn, a price in money that nobody has, a tag that
/// remembers two things as one. The game would go on without a word.
/// </summary>
/// <param name="others">Everything else that can be loaded.</param>
internal sealed partial class ChapterNames(string code, IEnumerable<string> others)
{
    /// <summary>Of each figure, what its pieces are called.</summary>
    private readonly ILookup<string, string> figures = others
        .Where(path => path.StartsWith($"Stories/Sprites/{code}/{code}_") || path.StartsWith($"Stories/CharacterConfig/{code}/{code}_"))
        .Select(path => path.Split('/')).ToLookup(path => path[3].Split('.')[0][(code.Length + 1)..], static path => path[^1]);

    /// <returns>Place and advice.</returns>
    public IEnumerable<ScriptFault> Check(string script)
    {
        var tags = new HashSet<string>();
        var line = 0;
        foreach (var text in script.Split('\n'))
        {
            line++;
            if (Speech().Match(text) is { Success: true } speech && WrongFace(speech.Groups[1].Value, speech.Groups[2].Value) is { } advice)
                yield return new ScriptFault(line, speech.Groups[2].Index + 1, advice);
            foreach (Match price in Price().Matches(text))
                if (price.Groups[1].Value != CommandConstants.DIAMOND)
                    yield return new ScriptFault(line, price.Groups[1].Index + 1, $"There is no money called {price.Groups[1].Value}: the option would be free. Readers pay with Diamond.");
            if (Tag().Match(text) is { Success: true } tag && !tags.Add(tag.Groups[1].Value))
                yield return new ScriptFault(line, tag.Groups[1].Index + 1, $"The tag {tag.Groups[1].Value} stands here for the second time: the reader's first pick or gift would count for both.");
        }
    }

    private string? WrongFace(string speaker, string face)
    {
        // Some figures have a name that goes on with what the reader chose: MC_F, Petowl.
        var bodies = figures.Where(figure => figure.Key.StartsWith(speaker, StringComparison.Ordinal)).ToList();
        if (bodies.Count == 0)
            return $"There is no figure for {speaker}, so nobody would show this face.";
        return face.Contains(' ') || bodies.Exists(body => body.Any(piece => piece.EndsWith("_" + face, StringComparison.Ordinal))) ? null
            : $"{speaker} has no face called {face}.";
    }

    [GeneratedRegex(@"^([A-Z]\w*)\(([^):|]+)[^):]*\)\s*:")]
    private static partial Regex Speech();

    [GeneratedRegex(@"\bCost (\w+) \d")]
    private static partial Regex Price();

    /// <summary>Of a choice on a line of its own, or behind what is added once.</summary>
    [GeneratedRegex(@"^(?:\*Add\w+ .*)?#([\w.-]+)\s*$")]
    private static partial Regex Tag();
}
