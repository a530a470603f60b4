/*
 * Follows letters and articles line by line and doubts names of parts that would be read as text,
 * and titles of more than one line. Each page line is either a marker, which only changes the
 * state, or text, which is checked against it. The state lasts from one statement to the next, so
 * they have to come in order.
 */
using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>Letters and articles, where everything is text but the names of the parts.</summary>
internal sealed partial class Pages : IChapterCheck
{
    /// <summary>A title has one line. An article begins with it.</summary>
    private bool isTitle, hasTitle;

    public IEnumerable<ScriptFault> Check(Statement statement)
    {
        // An article begins within its title, a letter doesn't.
        if (statement.Command is "*AddLetter" or "*AddArticle")
            (isTitle, hasTitle) = (statement.Command == "*AddArticle", false);
        if (statement is not { Command: Statement.PageLine, Texts: [var line, ..] })
            yield break;
        if (UIWrittenPage.Markers.Contains(line.Text))
        {
            // The first marker is the title's. As hasTitle stays, text below a second title marker
            // is doubted as well.
            isTitle = line.Text == UIWrittenPage.Markers[0];
            yield break;
        }
        // "Content: Once" is longer than its match "Content:" and gets the first doubt. A line
        // that is nothing but a word and a colon is compared with the markers by its spelling.
        if (Part().Match(line.Text) is { Success: true } part)
            if (part.Length < line.Text.Length && UIWrittenPage.Markers.Contains(part.Value))
                yield return line.Doubt($"Readers will see \"{part.Value}\", too: it begins a part only on a line of its own.");
            else if (part.Length == line.Text.Length && Spelling.Closest(part.Groups[1].Value + ":", UIWrittenPage.Markers) is { } meant)
                yield return line.Doubt($"Readers will see this as a line of the text. Did you mean \"{meant}\"?");
        if (isTitle && hasTitle)
            yield return line.Doubt("Readers see this in place of the title above it. \"Content:\", on a line of its own, begins the text.");
        // Told once, not at each line that follows.
        (isTitle, hasTitle) = (isTitle && !hasTitle, hasTitle || isTitle);
    }

    [GeneratedRegex(@"^(\w+)\s*:")]
    private static partial Regex Part();
}
