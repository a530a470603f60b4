/// <summary>A tag in a text.</summary>
/// <param name="StartIndex">Of its "&lt;".</param>
/// <param name="EndIndex">Of its "&gt;".</param>
public readonly record struct RichTextSymbol(int StartIndex, int EndIndex, string Text);

/// <summary>Finds the markers in dialogue, and mends them where a text was cut in two.</summary>
public static class TextSplitTool
{
    private const string Effect = "<effect";

    /// <summary>Every "&lt;…&gt;" that holds no further "&lt;". What players typed is escaped and none.</summary>
    public static List<RichTextSymbol> FindTags(string text)
    {
        var found = new List<RichTextSymbol>();
        for (var end = 0; (end = text.IndexOf('>', end)) >= 0; end++)
            if (text.LastIndexOf('<', end) is >= 0 and var start && (found.Count == 0 || start > found[^1].EndIndex)
                && !text.AsSpan(start).StartsWith(RichText.Escape("<")))
                found.Add(new RichTextSymbol(start, end, text[start..(end + 1)]));
        return found;
    }

    /// <summary>Each page closes the markers that are open at its end, and the next one opens them again.</summary>
    public static void MakeUpRichText(List<string> pages)
    {
        var open = new List<string>();
        for (var i = 0; i < pages.Count; i++)
        {
            var opening = string.Concat(open);
            Follow(pages[i], open);
            pages[i] = opening + pages[i] + string.Concat(open.AsEnumerable().Reverse().Select(EndOf));
        }
    }

    /// <summary>The markers that the next page will open again.</summary>
    /// <param name="pages">As they were cut.</param>
    public static string OpenAfter(List<string> pages)
    {
        var open = new List<string>();
        pages.ForEach(page => Follow(page, open));
        return string.Concat(open);
    }

    private static void Follow(string page, List<string> open)
    {
        foreach (var tag in FindTags(page))
            if (EndOf(tag.Text) is not null)
                open.Add(tag.Text);
            else if (open.FindLastIndex(marker => EndOf(marker) == tag.Text.ToLowerInvariant()) is >= 0 and var closed)
                open.RemoveAt(closed);
    }

    /// <summary>Without the markers that open and close in this text, one around the other.</summary>
    public static string TryClearRichText(string text)
    {
        while (true)
        {
            var tags = FindTags(text);
            var (opening, closing) = tags.Zip(tags.Skip(1)).FirstOrDefault(static pair => EndOf(pair.First.Text) == pair.Second.Text.ToLowerInvariant());
            if (closing.Text is null)
                return text;
            text = text.Remove(closing.StartIndex, closing.Text.Length).Remove(opening.StartIndex, opening.Text.Length);
        }
    }

    /// <summary>The first opening tag of an effect, and the trimmed text without it. Null when there is none.</summary>
    public static (string? Tag, string Text) RemoveEffectSymbol(string text) =>
        FindTags(text).FirstOrDefault(tag => tag.Text.Contains(Effect)) is { Text: { } effect } symbol
            ? (effect, text.Remove(symbol.StartIndex, effect.Length).Trim())
            : (null, text);

    /// <summary>Null for what holds for no part of a text: a picture, a new line, an end.</summary>
    private static string? EndOf(string tag)
    {
        var name = tag.Trim('<', '>').Split('=')[0].ToLowerInvariant();
        return name is "b" or "i" or "color" or "size" or "link" or "effect" ? $"</{name}>" : null;
    }
}
