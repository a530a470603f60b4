using System.Text.RegularExpressions;
using Fablet.Grammar;

namespace Fablet.Content;

/// <param name="Number">From 1.</param>
/// <param name="Indent">The characters before the text.</param>
/// <param name="IsPage">Of a letter or an article: nothing but a text, whatever it looks like.</param>
internal readonly partial record struct ChapterLine(int Number, int Indent, string Text, bool IsPage)
{
    /// <summary>A command, a tag or an option. Everything else is said, told or written.</summary>
    public bool IsStatement => !IsPage && Text is ['*' or '#', ..] or [>= 'A' and <= 'N', '.', ..];

    public static IEnumerable<ChapterLine> Of(string script)
    {
        var isPage = false;
        foreach (var (index, line) in script.Split('\n').Index())
        {
            var text = line.TrimStart();
            if (Page().Match(text) is { Success: true } page)
                isPage = page.Groups[1].Value == "Add";
            yield return new ChapterLine(index + 1, line.Length - text.Length, text.TrimEnd(), isPage);
        }
    }

    public ScriptFault At(Capture place, string advice) => new(Number, Indent + place.Index + 1, advice);

    [GeneratedRegex(@"^\*(Add|Remove)(?:Letter|Article)\b")]
    private static partial Regex Page();
}
