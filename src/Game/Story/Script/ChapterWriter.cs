/// <summary>Writes chapters back: as their authors write them, and as players get them.</summary>
public static class ChapterWriter
{
    /// <summary>One statement a line, with texts and key ids. Statements that cannot be read are left out.</summary>
    public static string WriteLong(string script) => string.Join('\n', Read(script).Select(line => line.ToString())) + "\n";

    /// <summary>The script without texts: key ids stand in their places.</summary>
    /// <returns>The script, and the texts that its table must hold. Texts without a key id have got one.</returns>
    public static (string Script, List<LocalizableContent> Texts) Minify(string script)
    {
        var source = script.Split('\n');
        var lines = Read(script);
        var texts = new List<LocalizableContent>();
        var used = lines.SelectMany(line => line.Localization.LocalizableContents).Select(text => text.Key_ID).ToHashSet();
        var numbers = new Dictionary<string, int>();
        var written = lines.GroupBy(line => line.TextLineCount).Select(statements =>
        {
            if (statements.All(line => line.Localization.Count == 0))
                return source[statements.Key - 1].Trim();
            foreach (var line in statements)
                GiveKeyIDs(line.Localization.LocalizableContents, used, numbers);
            texts.AddRange(statements.SelectMany(line => line.Localization.LocalizableContents).Where(text => text.Key_ID != ""));
            return string.Join(' ', statements.Select(WriteShort));
        });
        return (string.Join('\n', written) + "\n", texts);
    }

    private static string WriteShort(Line line) =>
        line.Localization.Count == 0 ? line.ToString() : line.ToString(line.Localization.LocalizableContents[0].Key_ID);

    private static List<Line> Read(string script)
    {
        var lines = new List<Line>();
        ANTLRManager.OnLineParsedEvent += lines.Add;
        try
        {
            ANTLRManager.GetParsedRoot(script);
        }
        finally
        {
            ANTLRManager.OnLineParsedEvent -= lines.Add;
        }
        return lines;
    }

    /// <param name="numbers">The last one given under each prefix.</param>
    private static void GiveKeyIDs(List<LocalizableContent> texts, HashSet<string> used, Dictionary<string, int> numbers)
    {
        for (var i = 0; i < texts.Count; i++)
        {
            while (texts[i] is { Key_ID: "", LocalizableText: not "" } text)
            {
                var number = numbers[text.KEY_PREFIX] = numbers.GetValueOrDefault(text.KEY_PREFIX) + 1;
                var keyID = $"{text.KEY_PREFIX}_{number}";
                if (used.Add(keyID))
                    texts[i] = text with { Key_ID = keyID };
            }
        }
    }
}
