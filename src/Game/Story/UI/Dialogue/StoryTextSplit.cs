using System.Globalization;

/// <summary>Cuts a long text into pages: between sentences if it can, else between clauses, words, and at last letters.</summary>
public static class StoryTextSplit
{
    /// <summary>A cut comes after one of these; the blank belongs to neither side.</summary>
    private static readonly string[][] SplitSymbolList_EN = [[". ", "! ", "? "], [", ", "; ", "— "], [" "]];

    private static readonly string[][] SplitSymbolList_CH = [["。", "！", "？", "……"], ["，", "；", "——"]];

    private static string[][] SplitSymbolList =>
        DataEntityManager.Instance.LanguageCode is ELanguageCode.Hans or ELanguageCode.Hant ? SplitSymbolList_CH : SplitSymbolList_EN;

    /// <param name="maxLine">Lines that a page may have; at least one.</param>
    /// <param name="textBox">Will show the pages; its width counts.</param>
    public static List<string> CalculateDialogString(string dialog, int maxLine, Label textBox)
    {
        maxLine = Math.Max(1, maxLine);
        var pages = new List<string>();
        var (rest, open) = (dialog.Trim(' '), "");
        while (!Fits(rest))
        {
            var cut = FindCut(rest);
            pages.Add(rest[..cut].Trim(' '));
            rest = rest[cut..].Trim(' ');
            open = TextSplitTool.OpenAfter(pages);
        }
        if (rest.Length > 0 || pages.Count == 0)
            pages.Add(rest);
        if (pages.Count > 1)
            TextSplitTool.MakeUpRichText(pages);
        return pages;

        // Large and bold words need more room on the later pages, too.
        bool Fits(string text) => textBox.CountLines(open + text, maxLine) <= maxLine;

        int FindCut(string text)
        {
            var tags = TextSplitTool.FindTags(text);
            foreach (var symbols in SplitSymbolList)
                if (FindLongest(text, CutsAfter(text, symbols, tags)) is > 0 and var cut)
                    return cut;
            var letters = StringInfo.ParseCombiningCharacters(text).Skip(1).Where(at => !IsInTag(tags, at)).ToList();
            if (FindLongest(text, letters) is > 0 and var last)
                return last;
            // A box too narrow for one letter still gets one after the other.
            return letters.Count > 0 ? letters[0] : text.Length;
        }

        // A longer text never takes fewer lines.
        int FindLongest(string text, List<int> cuts)
        {
            int fitting = 0, low = 0, high = cuts.Count - 1;
            while (low <= high)
            {
                var middle = (low + high) / 2;
                if (Fits(text[..cuts[middle]].Trim(' ')))
                {
                    fitting = cuts[middle];
                    low = middle + 1;
                }
                else
                    high = middle - 1;
            }
            return fitting;
        }
    }

    private static List<int> CutsAfter(string text, string[] symbols, List<RichTextSymbol> tags)
    {
        var cuts = new SortedSet<int>();
        foreach (var symbol in symbols)
            for (var at = 0; (at = text.IndexOf(symbol, at, StringComparison.Ordinal)) >= 0; at += symbol.Length)
                if (at + symbol.Length < text.Length && !IsInTag(tags, at) && !StaysWhole(text, at + symbol.Length))
                    cuts.Add(at + symbol.Length);
        return [.. cuts];
    }

    /// <summary>French has blanks inside its quotes and before its marks: neither half may stand alone on a page.</summary>
    private static bool StaysWhole(string text, int cut) => text[cut] is '»' or '!' or '?' or ':' or ';' || (cut > 1 && text[cut - 2] == '«');

    private static bool IsInTag(List<RichTextSymbol> tags, int at) => tags.Exists(tag => tag.StartIndex < at && at <= tag.EndIndex);
}
