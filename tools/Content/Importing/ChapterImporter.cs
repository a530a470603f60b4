using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Fablet.Grammar;

namespace Fablet.Content;

/// <summary>
/// A chapter as its writer keeps it, "Stories/StoryScripts/Raw/S001/S001.1.fablet" with its translations in "S001.1.csv", becomes the script
/// with ids in place of texts, the table of texts, and the list of all that must be there before the chapter opens. Main thread: the game's
/// own compiler reads the script.
/// </summary>
internal sealed class ChapterImporter(BuildCache cache, string codeVersion, Faults faults)
{
    private const string Folder = "Stories/StoryScripts/Raw/";

    /// <summary>Read by the chapter's own import.</summary>
    public static bool IsTranslation(SourceFile source) => source.Extension == ".csv" && source.LogicalPath.StartsWith(Folder);

    /// <param name="others">Everything else, to tell what the chapter shows.</param>
    public IEnumerable<Asset> Import(SourceFile script, SourceFile? translation, IEnumerable<string> others)
    {
        // "S001.1", or "S001.1.3" for the third version of the chapter.
        if (script.Name.Split('.') is not [var code, var chapter, ..] parts || !int.TryParse(chapter, out var index))
        {
            faults.Add(script, 1, "a chapter's file is called by story and chapter: S001.1.fablet.");
            return [];
        }
        var version = parts.Length > 2 ? $"{parts[2]}_" : "";
        var key = BuildCache.Key("chapter 1", codeVersion, script.Hash, translation?.Hash ?? "", script.LogicalPath);
        var (text, table) = cache.Find(key) is { } known ? JsonSerializer.Deserialize<Compiled>(known)! : Compile(script, translation, code, index, key);
        return
        [
            new Asset(script, $"Stories/StoryScripts/{code}/{script.Name}.min.fablet", AssetKind.Text, Encoding.UTF8.GetBytes(text)),
            new Asset(translation ?? script, $"Config/Localization{code}/Localization_{version}{code}{index}", AssetKind.Table, table, "EntityLocalization"),
            new Asset(script, $"Config/ResourceList{code}/ResourceList_{version}{code}{index}", AssetKind.Table, Needed(script, code, others).ToBytes(), "EntityResourceList"),
        ];
    }

    private Compiled Compile(SourceFile script, SourceFile? translation, string code, int index, string key)
    {
        var isFine = true;
        foreach (var fault in ScriptChecker.Check(script.Text))
        {
            faults.Add(script, fault.Line, fault.Message);
            isFine = false;
        }
        if (!isFine)
            return new Compiled("", new TableData("", [], []).ToBytes());

        StoryDirector.Instance.SDM.InitCurStoryChapter(code, index);
        var (text, texts) = ChapterWriter.Minify(script.Text);
        var table = Translate(script, translation, texts, ref isFine);
        var compiled = new Compiled(text, table.ToBytes());
        if (isFine)
            cache.Store(key, JsonSerializer.SerializeToUtf8Bytes(compiled));
        return compiled;
    }

    /// <summary>The translation's first column is the text as the script says it.</summary>
    private TableData Translate(SourceFile script, SourceFile? translation, List<LocalizableContent> texts, ref bool isFine)
    {
        var translated = translation is null ? new TableData("", ["En"], []) : TableImporter.Read(translation, faults);
        var rows = translated.Rows.GroupBy(static row => row.Cells[0].Trim()).ToDictionary(static group => group.Key, static group => group.First());
        foreach (var row in rows.Values.Where(row => !texts.Exists(text => text.LocalizableText.Trim() == row.Cells[0].Trim())))
        {
            faults.Add(translation!, row.Line, $"nobody says \"{Shorten(row.Cells[0])}\" in {script.Shown}.");
            isFine = false;
        }
        return new TableData(script.Name, ["ID", .. translated.Columns], [.. texts.Select((text, line) =>
            rows.TryGetValue(text.LocalizableText.Trim(), out var row)
                ? new TableData.Row(line + 1, [text.Key_ID, text.LocalizableText, .. row.Cells.Skip(1)])
                : new TableData.Row(line + 1, [text.Key_ID, text.LocalizableText]))]);
    }

    /// <summary>All of the story that the script names, a figure's pieces with the figure.</summary>
    private static TableData Needed(SourceFile script, string code, IEnumerable<string> others)
    {
        var words = new Dictionary<string, int>();
        var line = 1;
        foreach (var text in script.Text.Split('\n'))
        {
            foreach (var word in text.Split([' ', '(', ')', '|', ':', '{', '}', '[', ']', '\r', ',', '*'], StringSplitOptions.RemoveEmptyEntries))
                words.TryAdd(word, line);
            line++;
        }
        var rows = new List<TableData.Row>();
        foreach (var path in others.Order(StringComparer.Ordinal))
            if (path == $"Stories/StoryConfig/{code}.config")
                rows.Add(new TableData.Row(0, [path, "0"]));
            else if (path.Contains($"/{code}/") && !path.StartsWith("Stories/StoryScripts/"))
                foreach (var name in path[(path.IndexOf($"/{code}/") + code.Length + 2)..].Replace($"{code}_", "").Split('/', '.'))
                    if (words.TryGetValue(name, out var first))
                    {
                        rows.Add(new TableData.Row(0, [path, first.ToString()]));
                        break;
                    }
        return new TableData(script.Name, ["Path", "Line"], rows);
    }

    private static string Shorten(string text) => text.Length > 50 ? text[..50] + "…" : text;

    private sealed record Compiled(string Text, byte[] Table);
}
