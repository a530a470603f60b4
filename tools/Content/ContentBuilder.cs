using System.Diagnostics;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel.Scene;

namespace Fablet.Content;

/// <summary>Turns the sources in a content folder into what the game loads.</summary>
/// <param name="root">The folder of sources.</param>
/// <param name="output">Gets the folders "packaged", "host" and "cache".</param>
/// <param name="pieceFolder">Where built pictures and recordings are kept; in "cache" unless set.</param>
internal sealed partial class ContentBuilder(string root, string output, string? pieceFolder = null)
{
    private readonly CheckCache cache = new(Path.Combine(output, "cache"));
    private readonly PieceCache pieces = new(pieceFolder ?? Path.Combine(output, "cache", "pieces"));
    private readonly Faults faults = new();

    /// <summary>A view and a picture may share a path.</summary>
    private readonly Dictionary<string, List<Asset>> assets = [];

    /// <summary>Of the code that reads the content: when that code changes, everything is checked anew.</summary>
    private static string CodeVersion { get; } =
        $"{typeof(Bundle).Module.ModuleVersionId} {typeof(ResourcesAsset).Module.ModuleVersionId} {typeof(LauncherScene).Module.ModuleVersionId}";

    private string StampFile => Path.Combine(output, "stamp");

    /// <summary>A reader waits for the story that this file names. The file is there as long as stories are still to be made.</summary>
    private string WantedFile => Path.Combine(output, LocalHost.WantedStory);

    /// <summary>True when nothing has changed since the last build that succeeded.</summary>
    /// <param name="firstPages">A build of these is enough.</param>
    public bool IsUpToDate(bool firstPages = false) => Directory.Exists(Path.Combine(output, "packaged"))
        && BuildStamp.Read(StampFile) is { } known && (firstPages || known.Waiting.Count == 0) && known.Sources == Stamp();

    /// <summary>Of the last build: what looks wrong, but may be meant.</summary>
    public IReadOnlyList<string> Doubts { get; private set; } = [];

    /// <summary>Lists all faults, each as "file:line: what"; with one, the last good output stays.</summary>
    /// <param name="firstPages">Only what comes with the program; the next build makes the rest, also while the game runs.</param>
    public IReadOnlyList<string> Build(TextWriter log, bool firstPages = false)
    {
        if (firstPages)
            return Build(log, static _ => true);
        while (true)
        {
            // Somebody may be reading already: each story is there as soon as it is made.
            var waiting = BuildStamp.Read(StampFile) is { } known && known.Sources == Stamp() ? known.Waiting : [];
            var next = FindWanted() is var wanted && waiting.Contains(wanted) ? wanted : waiting.FirstOrDefault();
            var builder = new ContentBuilder(root, output, pieceFolder);
            var faults = builder.Build(log, code => code != next && waiting.Contains(code));
            Doubts = [.. builder.faults.Doubts()];
            if (faults.Count > 0 || waiting.Count <= 1)
                return faults;
        }
    }

    private string FindWanted()
    {
        try
        {
            return File.Exists(WantedFile) ? File.ReadAllText(WantedFile) : "";
        }
        catch (IOException)
        {
            // The game is just writing the name: the next story is soon made, too.
            return "";
        }
    }

    /// <param name="isLater">Stories that a later build makes.</param>
    private IReadOnlyList<string> Build(TextWriter log, Predicate<string> isLater)
    {
        ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        ComponentTypes.Add(typeof(LauncherScene).Assembly);
        var watch = Stopwatch.StartNew();
        var stamp = Stamp();
        var sources = Files().Select(file => new SourceFile(root, file.FullName)).ToList();
        Parallel.ForEach(sources, source =>
        {
            if (source.LineOfForeignLetters is > 0 and var line)
                faults.Add(source, line, "this file isn't saved as UTF-8: players would see broken letters. Save it anew as \"UTF-8\", in a spreadsheet as \"CSV UTF-8\".");
        });
        // What else seems wrong follows from the broken letters.
        if (!faults.IsEmpty)
            return [.. faults.Sorted()];
        var chapters = sources.FindAll(static source => source.Extension == ".fablet");
        var values = new ReaderValues(chapters);
        var server = new ServerImporter(faults).Import(sources.FindAll(IsServers), chapters, sources.FindAll(ChapterImporter.IsTranslation), Languages(sources));
        if (server.Players.DiamondCard is { } card)
            card.Diamonds = DailyDiamonds(sources);
        var storyList = sources.Find(static source => source.LogicalPath == ServerImporter.Folder + "Stories");
        var lobby = sources.Find(static source => source.LogicalPath == ServerImporter.Folder + "Lobby");
        sources.RemoveAll(IsServers);
        var storyCodes = sources.Where(static source => source.LogicalPath.StartsWith("Stories/StoryConfig/"))
            .Select(static source => source.Name.Split('.')[0]).ToHashSet();
        var waiting = storyCodes.Where(code => !Placement.IsPackaged(code, storyCodes) && isLater(code))
            .OrderBy(code => server.Stories.Find(story => story.Code == code)?.Recommend ?? int.MaxValue).ThenBy(static code => code, StringComparer.Ordinal).ToList();
        bool isBuilt(string region) => !waiting.Contains(region);
        var sounds = PlanSounds(sources, chapters);
        if (waiting.Count > 0)
        {
            sources = FirstPages.Of(sources, storyCodes, waiting);
            chapters.RemoveAll(chapter => !isBuilt(chapter.Name.Split('.')[0]));
        }

        var importer = new SourceImporter(pieces, sounds?.WantedBy(bank => isBuilt(SoundPacker.RegionOf(bank))).ToHashSet() ?? [], faults);
        foreach (var asset in importer.Import(sources.FindAll(static source => source.Extension != ".fablet" && source.LogicalPath != SoundPlan.LogicalPath
            && !ChapterImporter.IsTranslation(source))))
            Add(asset);
        var banks = sounds?.ToBanks(importer.Recordings) ?? [];
        if (sounds is not null)
            Add(SoundPacker.MetaData(sounds, banks));
        ImportChapters(chapters, sources, sounds, values);

        var all = assets.Values.SelectMany(static list => list).ToList();
        var checker = new AssetChecker(assets, cache, CodeVersion, faults);
        foreach (var asset in all)
            checker.Check(asset);
        new GoodsChecker(assets, storyCodes, faults).Check();
        PictureSizes.Check(assets, faults);
        var texts = new TextTables(all);
        texts.Check(sources.Where(static source => source.Extension == ".xml"), all, faults);
        if (storyList is not null && waiting.Count == 0)
            CheckStories(storyList, server, texts, sounds, chapters);
        texts.CheckTags(storyList, "Tag_", server.Stories.SelectMany(static story => story.Tags), faults);
        texts.CheckTags(lobby, "Tag_", server.Lobby.PromotedTags, faults);
        texts.CheckTags(lobby, "Tag_NEWBIERECOMMEND_", server.Lobby.Newcomers.Keys, faults);
        var packer = new Packer(cache, output, faults);
        packer.Arrange(all, storyCodes);
        if (!faults.IsEmpty)
            return [.. faults.Sorted()];

        var audio = SoundPacker.Write(sounds, [.. banks.Where(bank => isBuilt(SoundPacker.RegionOf(bank.Name)))], storyCodes, packer);
        packer.Pack(storyCodes, isBuilt, [(Placement.Audio, audio)]);
        packer.Write("server/settings.json", JsonSerializer.SerializeToUtf8Bytes(server, ServerJson.Default.ServerSettings));
        if (waiting.Count == 0)
        {
            TellUntranslated(log, [.. texts.Untranslated()]);
            packer.RemoveOldFiles();
            cache.RemoveUnused();
            pieces.RemoveOld();
            File.Delete(WantedFile);
        }
        else if (!File.Exists(WantedFile))
            File.WriteAllText(WantedFile, "");
        new BuildStamp(stamp, waiting).Write(StampFile);
        log.WriteLine($"Content: {all.Count} assets in {watch.Elapsed.TotalSeconds:0.0} s");
        return [];
    }

    private void TellUntranslated(TextWriter log, IReadOnlyList<string> texts)
    {
        var list = Path.Combine(output, "untranslated.txt");
        File.WriteAllLines(list, texts);
        if (texts.Count > 0)
            log.WriteLine($"{texts.Count} texts wait for a translation: {list}");
    }

    /// <summary>Those that players can choose.</summary>
    private static string[] Languages(List<SourceFile> sources)
    {
        // What is wrong with the file is told when it is imported.
        var list = SupportedLanguages().Match(sources.Find(static source => source.LogicalPath == "Settings/FontSetting")?.Text ?? "");
        return [.. list.Groups[1].Captures.Select(static language => language.Value)];
    }

    /// <summary>What the game says that a diamond card pays each day.</summary>
    private int DailyDiamonds(List<SourceFile> sources)
    {
        const string key = "DiamondCardDaily";
        if (sources.Find(static source => source.LogicalPath == "Config/Core/KeyValue_Core") is not { } source)
            return 0;
        // What is wrong with the table is told when it is imported.
        var table = TableImporter.Read(source, new Faults());
        var column = table.Columns.ToList().IndexOf("IntVal");
        var setting = table.Rows.FirstOrDefault(static row => row.Cells[0] == key);
        if (setting.Cells?.ElementAtOrDefault(column) is { } cell && int.TryParse(cell, out var diamonds))
            return diamonds;
        faults.Add(source, 1, $"There is no whole number beside {key}: the diamond card would pay nothing.");
        return 0;
    }

    [GeneratedRegex(@"""supportLanguages""\s*:\s*\[\s*(?:""(\w+)""[\s,]*)*\]")]
    private static partial Regex SupportedLanguages();

    /// <summary>The game itself never sees these.</summary>
    private static bool IsServers(SourceFile source) => source.LogicalPath.StartsWith(ServerImporter.Folder);

    private string Stamp()
    {
        var text = new StringBuilder(CodeVersion).Append(typeof(ContentBuilder).Module.ModuleVersionId);
        foreach (var file in Files())
            text.Append('\n').Append(Path.GetRelativePath(root, file.FullName)).Append(' ').Append(file.Length).Append(' ').Append(file.LastWriteTimeUtc.Ticks);
        return BuildCache.Key(text.ToString());
    }

    /// <summary>Without what editors leave beside a file.</summary>
    private IEnumerable<FileInfo> Files() => new DirectoryInfo(root).EnumerateFiles("*", SearchOption.AllDirectories)
        .Where(static file => file.Name[0] is not ('.' or '~' or '#') && !file.Name.EndsWith('~') && file.Extension is not (".md" or ".py" or ".pyc"))
        .OrderBy(static file => file.FullName, StringComparer.Ordinal);

    private void Add(Asset asset)
    {
        if (!assets.TryGetValue(asset.Path, out var samePath))
            assets.Add(asset.Path, samePath = []);
        samePath.Add(asset);
    }

    /// <summary>What every story needs beside its chapters, and no chapter names.</summary>
    private void CheckStories(SourceFile list, ServerSettings server, TextTables texts, SoundPlan? sounds, List<SourceFile> chapters)
    {
        foreach (var code in server.Stories.Select(static story => story.Code))
        {
            var chapterTexts = chapters.Select(static chapter => chapter.LogicalPath.Split('/')[^1].Split('.'))
                .Where(name => name.Length > 1 && name[0] == code).Select(static name => $"ChapterDesc_{name[0]}_{name[1]}").Distinct();
            var textIds = new[] { $"FULLNAME_{code}", $"DESC_{code}" }.Concat(chapterTexts);
            string[] banks = [$"{code}_Theme_BGM"];
            string[] files =
            [
                $"Stories/StoryConfig/{code}.config.json", $"Config/Localization{code}/Localization_{code}0.csv", $"Cards/Normal/{code}.svg", $"Cards/Poster/{code}.xml",
            ];
            // Where readers choose who they are, there are several of them.
            var reader = $"Stories/CharacterConfig/{code}/{code}_MC";
            string[] missing =
            [
                .. textIds.Where(id => !texts.Has(id)).Select(static id => $"text {id} in Config/LocalizationBook"),
                .. banks.Where(bank => sounds?.Names.Values.Contains(bank + "_Play") == false).Select(static bank => $"{bank} in Sound/Banks.json"),
                .. files.Where(file => !assets.ContainsKey(file[..file.LastIndexOf('.')])),
                .. assets.Keys.Any(path => path.StartsWith(reader, StringComparison.Ordinal)) ? [] : (string[])[reader + ".cfg.json"],
            ];
            if (missing.Length > 0)
                faults.Add(list, list.LineOf($"\"{code}\""), $"{code} lacks {string.Join(", ", missing)}.");
        }
    }

    private SoundPlan? PlanSounds(List<SourceFile> sources, List<SourceFile> chapters) =>
        sources.Find(static source => source.LogicalPath == SoundPlan.LogicalPath) is { } plan
            ? new SoundPlan(plan, [.. sources.Where(static source => source.Extension == ".score").Select(SourceImporter.ScoreName)],
                chapters.ToDictionary(static chapter => chapter.Name.Replace('.', '_')), faults)
            : null;

    private void ImportChapters(List<SourceFile> chapters, List<SourceFile> sources, SoundPlan? sounds, ReaderValues values)
    {
        var importer = new ChapterImporter(cache, CodeVersion, FindRecord, values, faults);
        var others = assets.ToDictionary();
        foreach (var chapter in chapters)
        {
            var translation = sources.Find(source => source.LogicalPath == chapter.LogicalPath && ChapterImporter.IsTranslation(source));
            var (code, index) = PlaceOf(chapter);
            var before = chapters.Where(other => PlaceOf(other) is var place && place.Code == code && place.Index < index);
            foreach (var asset in importer.Import(chapter, translation, before, others, sounds))
                Add(asset);
        }
    }

    private static (string Code, int Index) PlaceOf(SourceFile chapter) =>
        chapter.Name.Split('.') is [var code, var index, ..] ? (code, int.TryParse(index, out var number) ? number : 0) : (chapter.Name, 0);

    private EngineObject? FindRecord(Type type, string path)
    {
        if (assets.GetValueOrDefault(path)?.Find(asset => asset.Kind == AssetKind.Record && asset.Type?.IsAssignableTo(type) == true) is not { } asset)
            return null;
        using var json = JsonDocument.Parse(asset.Bytes);
        var record = FieldPlan.Of(asset.Type!).New<EngineObject>();
        // What is wrong with the record is told when it is checked itself.
        RecordReader.Fill(record, json.RootElement, path, null, []);
        return record;
    }
}
