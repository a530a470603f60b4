namespace Fablet.Grammar;

/// <summary>Finds what a misspelt word was probably meant to be.</summary>
public static class Spelling
{
    /// <summary>Null when no candidate is near enough.</summary>
    public static string? Closest(string written, IEnumerable<string> candidates)
    {
        var best = candidates.Select(text => (Text: text, Distance: Distance(written.ToLowerInvariant(), text.ToLowerInvariant())))
            .OrderBy(static candidate => candidate.Distance).FirstOrDefault();
        return best.Text is not null && best.Distance <= Math.Min(3, written.Length / 3) ? best.Text : null;
    }

    /// <summary>How many letters are too many, missing, wrong, or have changed places with the next.</summary>
    private static int Distance(string from, string to)
    {
        var (before, last, row) = (new int[to.Length + 1], new int[to.Length + 1], Enumerable.Range(0, to.Length + 1).ToArray());
        for (var i = 1; i <= from.Length; i++)
        {
            (before, last, row) = (last, row, before);
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
            {
                row[j] = Math.Min(Math.Min(last[j], row[j - 1]) + 1, last[j - 1] + (from[i - 1] == to[j - 1] ? 0 : 1));
                if (i > 1 && j > 1 && from[i - 1] == to[j - 2] && from[i - 2] == to[j - 1])
                    row[j] = Math.Min(row[j], before[j - 2] + 1);
            }
        }
        return row[^1];
    }
}
