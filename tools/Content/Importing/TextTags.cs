using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>Tags in texts that readers would see, or that do nothing: misspelt ones, and pictures and effects that there aren't.</summary>
internal static partial class TextTags
{
    private static readonly string[] Names = ["color", "size", "link", "effect", "sprite"];

    /// <summary>In a table of texts.</summary>
    public static void Check(SourceFile table, TableData.Row row, IEnumerable<string> texts, Predicate<string> isThere, Faults faults)
    {
        foreach (var text in texts)
        {
            foreach (var (_, advice) in FaultsOf(text, isThere))
                faults.Add(table, row.Line, advice);
            foreach (var (_, advice) in DoubtsOf(text))
                faults.AddDoubt(table, row.Line, advice);
        }
    }

    /// <param name="isThere">Whether something can be loaded from a path.</param>
    /// <returns>What is wrong, with the advice for its writer.</returns>
    public static IEnumerable<(Capture Place, string Advice)> FaultsOf(string text, Predicate<string> isThere)
    {
        if (!text.Contains('<'))
            yield break;
        foreach (Match tag in Tag().Matches(text))
        {
            var (name, value) = (tag.Groups["name"].Value, tag.Groups["value"].Value.Trim(' ', '"', '\''));
            // What goes on with a value of the reader's is known only to him.
            if (value.Contains("${"))
                continue;
            if (RichText.Parse(tag.Value) is { Text: not ("" or "\n") } shown && shown.Spans[0].Format.Picture is null)
                yield return (tag, $"Texts know no tag {tag.Value}: readers would see it.{(Names.Contains(name) ? "" : Faults.Meant(name, Names))}");
            else if (name == "effect" && value != "" && TextEffect.Find(value) is null)
                yield return (tag.Groups["value"], $"There is no effect {value}: the text would stand still.{Faults.Meant(value, TextEffect.Known)}");
        }
        foreach (Match picture in Picture().Matches(text))
            if ("UI/Emoji/" + picture.Groups["name"].Value is var path && !isThere(path))
                yield return (picture.Groups["name"], $"There is no {path}.svg: readers would see an empty frame.");
        foreach (Match tag in Endless().Matches(text))
            yield return (tag, "This tag has no \">\" at its end: readers would see it.");
    }

    /// <summary>Tags that hold to the end of the text, which may be meant.</summary>
    public static IEnumerable<(Capture Place, string Advice)> DoubtsOf(string text) =>
        from tag in Opening().Matches(text)
        let end = $"</{tag.Groups[1].Value}>"
        where !text.AsSpan(tag.Index).Contains(end, StringComparison.OrdinalIgnoreCase)
        select ((Capture)tag, $"This goes on to the end of the text: {end} is missing.");

    /// <summary>All that end, and those with a value: other words between such signs may be what somebody says.</summary>
    [GeneratedRegex(@"<(?:/\s*(?<name>\w+)\s*|(?<name>color|size|link|effect|sprite)\b(?:\s*=(?<value>[^<>]*)|[^<>]*)|(?<name>\w+)=(?<value>[^<>]*)|\s*[bi]\s*)>", RegexOptions.IgnoreCase)]
    private static partial Regex Tag();

    /// <summary>Not those whose name goes on with what the reader chose.</summary>
    [GeneratedRegex(@"<(?:sprite(?: name)?=[""']?(?<name>[^>""'$\s]+)[""']?\s*|(?<name>emoji_[0-9]+))>")]
    private static partial Regex Picture();

    [GeneratedRegex(@"<(?:/(?:b|i|color|size|link|effect)\b|(?:color|size|link|effect)=|sprite[ =]|[bi]\b(?=[^<>]*</))[^<>]*(?=<|$)")]
    private static partial Regex Endless();

    [GeneratedRegex(@"<(b|i|color|size|link|effect)(?:=[^<>]*)?>", RegexOptions.IgnoreCase)]
    private static partial Regex Opening();
}
