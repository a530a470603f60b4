using System.Text.RegularExpressions;
using Quorvel;

/// <summary>Covers words that nobody should read. Writers of the table give patterns: one that is broken or never comes to an end costs only itself.</summary>
internal static class CommentMask
{
    private const string Cover = "****";

    private static readonly TimeSpan Patience = TimeSpan.FromMilliseconds(50);

    /// <param name="patterns">Each finds one word with its immediate repeats.</param>
    public static string Apply(string text, IEnumerable<string> patterns)
    {
        var found = new List<(int Index, string Value)>();
        foreach (var pattern in patterns)
            try
            {
                var matches = Regex.Matches(text, pattern, RegexOptions.None, Patience);
                found.AddRange(matches.Where(static match => match.Length > 0).Select(static match => (match.Index, match.Value)));
            }
            catch (Exception exception) when (exception is ArgumentException or RegexMatchTimeoutException)
            {
                LogUtil.Error($"[CommentMask] {pattern} can't be used: {exception.GetType().Name}");
            }
        // The first one in the text first: it may hold a shorter one.
        foreach (var (_, value) in found.OrderBy(static match => match.Index))
            text = text.Replace(value, Cover, StringComparison.Ordinal);
        return text;
    }
}
