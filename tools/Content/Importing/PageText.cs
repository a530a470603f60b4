using System.Text.RegularExpressions;
using Fablet.Grammar;

namespace Fablet.Content;

/// <summary>Lines of letters and articles, where everything is text but the names of the parts.</summary>
internal static partial class PageText
{
    public static IEnumerable<(Capture Place, string Advice)> DoubtsOf(string line)
    {
        if (Remark().Match(line) is { Success: true } remark)
            yield return (remark, "Readers will see this, too: a letter or an article holds no remarks.");
        if (Part().Match(line) is not { Success: true } part || UIWrittenPage.Markers.Contains(line))
            yield break;
        var isAlone = part.Length == line.Length;
        if (isAlone && Spelling.Closest(part.Groups[1].Value + ":", UIWrittenPage.Markers) is { } meant)
            yield return (part, $"Readers will see this as a line of the text. Did you mean \"{meant}\"?");
        else if (!isAlone && UIWrittenPage.Markers.Contains(part.Value))
            yield return (part, $"Readers will see \"{part.Value}\", too: it begins a part only on a line of its own.");
    }

    /// <summary>A title has one line. An article begins with it.</summary>
    public static IEnumerable<ScriptFault> LostTitles(IEnumerable<ChapterLine> chapter)
    {
        var (isTitle, hasTitle) = (false, false);
        foreach (var line in chapter.Where(static line => line.IsPage && line.Text != ""))
            if (line.Text[0] == '*')
                (isTitle, hasTitle) = (line.Text == "*" + CommandConstants.ADD_ARTICLE, false);
            else if (UIWrittenPage.Markers.Contains(line.Text))
                isTitle = line.Text == UIWrittenPage.Markers[0];
            else if (isTitle)
            {
                if (hasTitle)
                    yield return new ScriptFault(line.Number, line.Indent + 1, "Readers see this in place of the title above it. \"Content:\", on a line of its own, begins the text.");
                // Told once, not at each line that follows.
                (isTitle, hasTitle) = (!hasTitle, true);
            }
    }

    [GeneratedRegex(@"(?<=\s)//(?=\s)")]
    private static partial Regex Remark();

    [GeneratedRegex(@"^(\w+)\s*:")]
    private static partial Regex Part();
}
