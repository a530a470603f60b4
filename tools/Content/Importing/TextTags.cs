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
        foreach (var finding in texts.SelectMany(text => Check(new Word(text, row.Line, 1), isThere)))
            if (finding.IsDoubt)
                faults.AddDoubt(table, row.Line, finding.Message);
            else
                faults.Add(table, row.Line, finding.Message);
    }

    /// <param name="isThere">Whether something can be loaded from a path.</param>
    public static IEnumerable<ScriptFault> Check(Word text, Predicate<string> isThere)
    {
        if (!text.Text.Contains('<'))
            yield break;
        foreach (Match tag in Tag().Matches(text.Text))
        {
            var (name, value) = (tag.Groups["name"].Value, tag.Groups["value"].Value.Trim(' ', '"', '\''));
            // What goes on with a value of the reader's is known only to him.
            if (value.Contains("${"))
                continue;
            if (RichText.Parse(tag.Value) is { Text: not ("" or "\n") } shown && shown.Spans[0].Format.Picture is null)
                yield return text.Piece(tag).Fault($"Texts know no tag {tag.Value}: readers would see it.{(Names.Contains(name) ? "" : Faults.Meant(name, Names))}");
            else if (name == "effect" && value != "" && TextEffect.Find(value) is null)
                yield return text.Piece(tag.Groups["value"]).Fault($"There is no effect {value}: the text would stand still.{Faults.Meant(value, TextEffect.Known)}");
        }
        foreach (Match picture in Picture().Matches(text.Text))
            if ("UI/Emoji/" + picture.Groups["name"].Value is var path && !isThere(path))
                yield return text.Piece(picture.Groups["name"]).Fault($"There is no {path}.svg: readers would see an empty frame.");
        foreach (Match tag in Endless().Matches(text.Text))
            yield return text.Piece(tag).Fault("This tag has no \">\" at its end: readers would see it.");
        foreach (Match tag in Opening().Matches(text.Text))
            if ($"</{tag.Groups[1].Value}>" is var end && !text.Text[tag.Index..].Contains(end, StringComparison.OrdinalIgnoreCase))
                yield return text.Piece(tag).Doubt($"This goes on to the end of the text: {end} is missing.");
    }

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
