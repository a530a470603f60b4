using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Quorvel.Config;

namespace Fablet.Content;

/// <summary>
/// A chapter as its writer keeps it, "Stories/StoryScripts/Raw/S001/S001.1.fablet" with its translations in "S001.1.csv", becomes the script
/// with ids in place of texts, the table of texts, and the list of all that must be there before the chapter opens. Main thread: the game's
/// own compiler reads the script.
/// </summary>
/// <param name="findRecord">The story's settings, which the compiler asks for.</param>
internal sealed class ChapterImporter(
    BuildCache cache, string codeVersion, Func<Type, string, EngineObject?> findRecord, ReaderValues values, Faults faults)
{
    private const string Folder = "Stories/StoryScripts/Raw/";

    /// <summary>Read by the chapter's own import.</summary>
    public static bool IsTranslation(SourceFile source) => source.Extension == ".csv" && source.LogicalPath.StartsWith(Folder);

    /// <summary>Many editors save a chapter with the ending of a plain text.</summary>
    public static bool IsNamedAsChapter(SourceFile source) =>
        source.LogicalPath.StartsWith(Folder) && source.Name.Split('.') is [_, var index, ..] && int.TryParse(index, out _);

    /// <param name="before">The story's chapters up to this one.</param>
    /// <param name="others">Everything else that can be loaded.</param>
    public IEnumerable<Asset> Import(
        SourceFile script, SourceFile? translation, IEnumerable<SourceFile> before, IReadOnlyDictionary<string, List<Asset>> others, SoundPlan? sounds)
    {
        // "S001.1", or "S001.1.3" for the third version of the chapter.
        if (script.Name.Split('.') is not [var code, var chapter, ..] parts || !int.TryParse(chapter, out var index))
        {
            faults.Add(script, 1, "a chapter's file is called by story and chapter: S001.1.fablet.");
            return [];
        }
        var version = parts.Length > 2 ? $"{parts[2]}_" : "";
        var findings = ChapterChecks.Run(script, new StoryFiles(code, others), [.. before.Append(script).Select(static other => other.Chapter)], values, sounds).ToList();
        findings.ForEach(finding => faults.Add(script, finding));
        // A wrong name or a tag that stands twice can keep readers out further down, and has been told. Places and sounds keep nobody out.
        var placesAndSounds = script.Chapter.Statements.Where(static statement => statement.Command is "*Scene" or "*PlayMusic" or "*PlaySound" or "*StopSound");
        var isClear = findings.TrueForAll(finding => finding.IsDoubt || placesAndSounds.Any(statement => statement.Start.Line == finding.Line));
        if (translation?.Text.Contains('<') == true)
            foreach (var row in TableImporter.Read(translation, new Faults()).Rows)
                TextTags.Check(translation, row, row.Cells.Skip(1), others.ContainsKey, faults);
        var settings = others.GetValueOrDefault($"Stories/StoryConfig/{code}.config")?[0].Source.Hash ?? "";
        // Values that no chapter sets are told by their names. Whether somebody has a thing is another question than how much of it.
        var brought = before.SelectMany(static chapter => chapter.Chapter.Statements).Select(ReaderValues.SetBy).OfType<Word>().Select(static value => value.Text)
            .Concat(script.Chapter.Statements.SelectMany(ReaderValues.AskedBy).Where(value => !values.Has(value)))
            .Where(value => !script.Text.Contains($"{CommandConstants.HAS_ITEM} {value}")).ToHashSet();
        var allBrought = string.Join(' ', brought.Order(StringComparer.Ordinal));
        var key = BuildCache.Key("chapter 1", codeVersion, settings, allBrought, script.Hash, translation?.Hash ?? "", script.LogicalPath);
        var (text, table) = cache.Find(key) is { } known ? JsonSerializer.Deserialize<Compiled>(known)!
            : Compile(script, translation, code, index, brought, key, isClear);
        var needed = Needed(script, code, others.Keys);
        return
        [
            new Asset(script, $"Stories/StoryScripts/{code}/{script.Name}.min.fablet", AssetKind.Text, Encoding.UTF8.GetBytes(text)),
            new Asset(translation ?? script, $"Config/Localization{code}/Localization_{version}{code}{index}", AssetKind.Table, table, "EntityLocalization"),
            new Asset(script, $"Config/ResourceList{code}/ResourceList_{version}{code}{index}", AssetKind.Table, needed.ToBytes(), "EntityResourceList"),
        ];
    }

    private Compiled Compile(SourceFile script, SourceFile? translation, string code, int index, IReadOnlySet<string> brought, string key, bool isClear)
    {
        var (text, texts) = ("", new List<LocalizableContent>());
        var found = ScriptChecker.Check(script.Text);
        if (found.Count == 0)
        {
            ResourcesAsset.Source = findRecord;
            var (report, isChapter) = (new ChapterReport(0, [], 0), false);
            found = ScriptFaults.Collect(() =>
            {
                StoryDirector.Instance.SDM.InitCurStoryChapter(code, index);
                (text, texts) = ChapterWriter.Minify(script.Text);
                isChapter = ANTLRManager.GetRootLineGroupStory() is not null;
                if (isChapter)
                    report = Explore(script.Text, code, index, brought);
            });
            if (!isChapter)
                found = [new ScriptFault(1, 1, "A chapter begins with \"*Start\" and ends with \"*Finish\", each on a line of its own.")];
            // What a fault has cost the chapter can't be reached either.
            if (found.Count == 0 && isClear)
                found = [.. LinesWithoutReaders(report)];
            ResourcesAsset.Reset();
        }
        // Of several faults in a line, the later ones mostly follow from the first.
        foreach (var fault in found.DistinctBy(static fault => fault.Line))
            faults.Add(script, fault);
        if (found.Count > 0)
            return new Compiled("", new TableData("", [], []).ToBytes());

        var compiled = new Compiled(text, Translate(script, translation, texts).ToBytes());
        // What is wrong with the translation must be told in the next build, too.
        if (faults.IsEmpty)
            cache.Store(key, JsonSerializer.SerializeToUtf8Bytes(compiled));
        return compiled;
    }

    /// <summary>Reads the chapter through every choice, as no writer would have the patience to.</summary>
    private static ChapterReport Explore(string script, string code, int index, IReadOnlySet<string> brought)
    {
        StoryDirector.Instance.StoryConfig = ResourcesAsset.Load<StoryConfig>($"Stories/StoryConfig/{code}.config");
        var display = new SceneObject("display");
        var report = new ChapterExplorer(display.Add<TextStoryDisplay>()).Explore(code, index, script, brought);
        display.Destroy();
        return report;
    }

    private static IEnumerable<ScriptFault> LinesWithoutReaders(ChapterReport report)
    {
        if (report.EndlessLine > 0)
            yield return new ScriptFault(report.EndlessLine, 1, "The story stops here for good.");
        // One report for the lines of a route.
        foreach (var line in report.UnreachedLines.Where(line => !report.UnreachedLines.Contains(line - 1)))
            yield return new ScriptFault(line, 1, "No reader ever gets here, whatever they choose.");
    }

    /// <summary>The translation's first column is the text as the script says it.</summary>
    private TableData Translate(SourceFile script, SourceFile? translation, List<LocalizableContent> texts)
    {
        var translated = translation is null ? new TableData("", [], []) : TableImporter.Read(translation, faults);
        if (translated.Columns.Count == 0)
            translated = new TableData("", ["En"], []);
        var rows = new Dictionary<string, TableData.Row>();
        foreach (var row in translated.Rows)
        {
            var said = LineFullLine.AsShown(row.Cells[0]);
            if (!rows.TryAdd(said, row) && !row.Cells.SequenceEqual(rows[said].Cells))
                faults.Add(translation!, row.Line, $"\"{said}\" has another translation in line {rows[said].Line} already, which is the one that readers would see.");
            TextTables.CheckValues(translation!, row, row.Cells, faults);
            foreach (var gap in GapsOf(row))
                faults.Add(translation!, row.Line, gap.Message);
        }
        return new TableData(script.Name, ["ID", .. translated.Columns], [.. texts.Select((text, line) =>
            // Translated, it would begin no part of the letter but stand in it.
            text.Key_ID.StartsWith(LineFullLine.KEY_PREFIX, StringComparison.Ordinal) && UIWrittenPage.Markers.Contains(text.LocalizableText.Trim())
                ? new TableData.Row(line + 1, [text.Key_ID, .. translated.Columns.Select(_ => text.LocalizableText)])
            : rows.TryGetValue(LineFullLine.AsShown(text.LocalizableText), out var row)
                ? new TableData.Row(line + 1, [text.Key_ID, text.LocalizableText, .. row.Cells.Skip(1).Select(LineFullLine.AsShown)])
                : new TableData.Row(line + 1, [text.Key_ID, text.LocalizableText]))]);
    }

    /// <summary>Words for women and men, of which each language has its own: the game says itself which it doesn't know.</summary>
    private static List<ScriptFault> GapsOf(TableData.Row translated) => ScriptFaults.Collect(() =>
    {
        foreach (var value in translated.Cells.Skip(1).SelectMany(ANTLRUtility.GetCustomAttrs))
            if (value.StartsWith("${" + CommandConstants.GENDER_KEY, StringComparison.Ordinal))
                ANTLRUtility.InsertCustomAttributes(value);
    });

    /// <summary>All of the story but the places and people that the script doesn't name: those come with the chapter that does.</summary>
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
        string[] people = [$"Stories/CharacterConfig/{code}/{code}_", $"Stories/Sprites/{code}/{code}_"];
        var rows = new List<TableData.Row>();
        foreach (var path in others.Order(StringComparer.Ordinal))
            if (path == $"Stories/StoryConfig/{code}.config" || (path.Contains($"/{code}/") && !path.StartsWith("Stories/StoryScripts/")))
            {
                var first = 0;
                if (path.StartsWith($"Scenes/{code}/") ? words.TryGetValue(path.Split('/', '.')[2], out first)
                    : Array.Find(people, path.StartsWith) is not { } folder || IsNamed(path[folder.Length..].Split('/', '.')[0], out first))
                    rows.Add(new TableData.Row(0, [path, first.ToString()]));
            }
        return new TableData(script.Name, ["Path", "Line"], rows);

        // Some figures have a name that goes on with what the reader chose: MC_F, Petowl.
        bool IsNamed(string figure, out int first)
        {
            first = 0;
            for (var length = figure.Length; length > 1; length--)
                if (words.TryGetValue(figure[..length], out first))
                    return true;
            return false;
        }
    }

    private sealed record Compiled(string Text, byte[] Table);
}
