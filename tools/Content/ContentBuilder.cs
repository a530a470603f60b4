using System.Collections.Concurrent;
using System.Diagnostics;
using System.Numerics;
using System.Text;
using System.Text.Json;
using System.Xml;
using System.Xml.Linq;
using Fablet.Engine;
using Fablet.Synth.Files;
using Fablet.Synth.Mixing;
using Fablet.Synth.Scores;

namespace Fablet.Content;

/// <summary>Turns the sources in a content folder into what the game loads.</summary>
/// <param name="root">The folder of sources.</param>
/// <param name="output">Gets the folders "packaged", "host" and "cache".</param>
internal sealed class ContentBuilder(string root, string output)
{
    private readonly BuildCache cache = new(Path.Combine(output, "cache"));
    private readonly Faults faults = new();
    private readonly Dictionary<string, List<Asset>> byPath = [];
    private readonly ConcurrentDictionary<string, byte[]> recordings = new();

    private IReadOnlyCollection<Asset> Assets => [.. byPath.Values.SelectMany(static list => list)];

    /// <summary>Of the code that reads the content: when it changes, everything is checked anew.</summary>
    private static string CodeVersion { get; } = $"{typeof(Bundle).Module.ModuleVersionId} {typeof(ResourcesAsset).Module.ModuleVersionId}";

    private static string SynthVersion { get; } = typeof(Studio).Module.ModuleVersionId.ToString();

    /// <summary>True when nothing has changed since the last build that succeeded.</summary>
    public bool IsUpToDate() => File.Exists(StampFile) && File.ReadAllText(StampFile) == Stamp() && Directory.Exists(Path.Combine(output, "packaged"));

    /// <summary>Lists all faults, each as "file:line: what"; with one, the last good output stays.</summary>
    public IReadOnlyList<string> Build(TextWriter log)
    {
        ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        var watch = Stopwatch.StartNew();
        var stamp = Stamp();
        var sources = Sources().ToList();
        var sounds = PlanSounds(sources);
        Import([.. sources.Where(static source => source.Extension != ".fablet" && source.LogicalPath != SoundPlan.LogicalPath && !ChapterImporter.IsTranslation(source))],
            sounds?.Wanted.ToHashSet() ?? []);
        var banks = sounds?.ToBanks(recordings) ?? [];
        var soundNames = sounds?.Names ?? new Dictionary<uint, string>();
        if (banks.Count > 0)
            Add(SoundPacker.MetaData(sources.Find(static source => source.LogicalPath == SoundPlan.LogicalPath)!, banks, soundNames));
        ImportChapters(sources, soundNames.Values.ToHashSet());
        var checker = new AssetChecker(byPath, cache, CodeVersion, faults);
        foreach (var asset in Assets)
            checker.Check(asset);

        var storyCodes = Assets.Where(static asset => asset.Path.StartsWith("Stories/StoryConfig/")).Select(static asset => asset.Name.Split('.')[0]).ToHashSet();
        var packer = new Packer(cache, output, faults);
        packer.Arrange(Assets, storyCodes);
        if (!faults.IsEmpty)
            return [.. faults.Sorted()];

        packer.Pack(storyCodes, [(Placement.Audio, SoundPacker.Write(banks, soundNames, packer))]);
        packer.RemoveOldFiles();
        cache.RemoveUnused();
        File.WriteAllText(StampFile, stamp);
        log.WriteLine($"Content: {byPath.Count} assets in {watch.Elapsed.TotalSeconds:0.0} s");
        return [];
    }

    private string StampFile => Path.Combine(output, "stamp");

    private string Stamp()
    {
        var text = new StringBuilder(CodeVersion).Append(typeof(ContentBuilder).Module.ModuleVersionId);
        foreach (var file in Files())
            text.Append('\n').Append(file.FullName).Append(' ').Append(file.Length).Append(' ').Append(file.LastWriteTimeUtc.Ticks);
        return BuildCache.Key(text.ToString());
    }

    private IEnumerable<FileInfo> Files() => new DirectoryInfo(root).EnumerateFiles("*", SearchOption.AllDirectories)
        .Where(static file => file.Name[0] != '.' && file.Extension is not (".md" or ".py" or ".pyc"))
        .OrderBy(static file => file.FullName, StringComparer.Ordinal);

    private IEnumerable<SourceFile> Sources() => Files().Select(file => new SourceFile(root, file.FullName));

    /// <param name="heardScores">The others are only read, to find their mistakes.</param>
    private void Import(IReadOnlyList<SourceFile> sources, HashSet<string> heardScores)
    {
        var offsets = new ConcurrentDictionary<string, Vector2>();
        var imported = new Asset?[sources.Count];
        // Music and the largest drawings first, so that no core is left with one at the end.
        IEnumerable<int> order = Enumerable.Range(0, sources.Count).OrderByDescending(index => sources[index].LogicalPath.StartsWith("Sound/music/"))
            .ThenByDescending(index => new FileInfo(sources[index].File).Length);
        Parallel.ForEach(Partitioner.Create(order, EnumerablePartitionerOptions.NoBuffering), index =>
        {
            var source = sources[index];
            try { imported[index] = ImportOne(source, heardScores, offsets); }
            catch (XmlException fault) { faults.Add(source, fault.LineNumber, fault.Message); }
            catch (JsonException fault) { faults.Add(source, (int)(fault.LineNumber ?? 0) + 1, fault.Message.Split(" LineNumber")[0]); }
            catch (ScoreException fault) { faults.AddRange(fault.Message.Split('\n')); }
            catch (FormatException fault) { faults.Add(source, 1, $"{fault.Message.TrimEnd('.')}."); }
        });
        // Pictures in a folder TA_… are one atlas.
        foreach (var group in imported.OfType<Asset>().GroupBy(static asset => asset.Kind == AssetKind.Picture && asset.Path.Split('/') is [.., var folder, _] && folder.StartsWith("TA_")
            ? asset.Path[..asset.Path.LastIndexOf('/')]
            : null))
            if (group.Key is null)
                foreach (var asset in group)
                    Add(asset);
            else
                Add(new Asset(group.First().Source, group.Key + "@1.0", AssetKind.Atlas, SpriteAtlas.Pack(group.Select(static asset => (asset.Name, asset.Bytes)))));
        foreach (var list in byPath.Values)
            for (var i = 0; i < list.Count; i++)
                if (list[i] is { Kind: AssetKind.Record, ClassName: "CharacterComponents" } figure)
                    list[i] = CompleteFigure(figure, offsets);
    }

    private SoundPlan? PlanSounds(List<SourceFile> sources) => sources.Find(static source => source.LogicalPath == SoundPlan.LogicalPath) is { } plan
        ? new SoundPlan(plan, [.. sources.Where(static source => source.Extension == ".score").Select(ScoreName)],
            sources.Where(static source => source.Extension == ".fablet").ToDictionary(static source => source.Name.Replace('.', '_')), faults)
        : null;

    private static string ScoreName(SourceFile score) => score.LogicalPath["Sound/".Length..];

    private static byte[] Play(SourceFile score)
    {
        using var stream = new MemoryStream();
        OggFile.Write(stream, Studio.Record(ScoreReader.Read(score.Text, score.Shown)));
        return stream.ToArray();
    }

    private void ImportChapters(List<SourceFile> sources, HashSet<string> soundNames)
    {
        var importer = new ChapterImporter(cache, CodeVersion, FindRecord, faults);
        var others = byPath.ToDictionary();
        foreach (var script in sources.Where(static source => source.Extension == ".fablet"))
            foreach (var asset in importer.Import(script, sources.Find(source => source.LogicalPath == script.LogicalPath && ChapterImporter.IsTranslation(source)), others, soundNames))
                Add(asset);
    }

    private EngineObject? FindRecord(Type type, string path)
    {
        if (byPath.GetValueOrDefault(path)?.Find(asset => asset.Kind == AssetKind.Record && asset.Type?.IsAssignableTo(type) == true) is not { } asset)
            return null;
        using var json = JsonDocument.Parse(asset.Bytes);
        var record = FieldPlan.Of(asset.Type!).New<EngineObject>();
        // What is wrong with it is told when it is checked itself.
        RecordReader.Fill(record, json.RootElement, path, null, []);
        return record;
    }

    private void Add(Asset asset)
    {
        if (!byPath.TryGetValue(asset.Path, out var list))
            byPath.Add(asset.Path, list = []);
        list.Add(asset);
    }

    private Asset? ImportOne(SourceFile source, HashSet<string> heardScores, ConcurrentDictionary<string, Vector2> offsets)
    {
        switch (source.Extension)
        {
            case ".svg":
                var bytes = cache.GetOrMake(BuildCache.Key(PictureImporter.Version, source.Hash, PictureImporter.IsFigurePiece(source.LogicalPath) ? "figure" : ""), () =>
                {
                    var picture = PictureImporter.Import(source, out var place);
                    return [.. BitConverter.GetBytes(place.X), .. BitConverter.GetBytes(place.Y), .. picture.ToBytes()];
                });
                offsets[source.LogicalPath] = new Vector2(BitConverter.ToSingle(bytes, 0), BitConverter.ToSingle(bytes, 4));
                return new Asset(source, source.LogicalPath, AssetKind.Picture, bytes[8..]);
            case ".score" when !heardScores.Contains(ScoreName(source)):
                ScoreReader.Read(source.Text, source.Shown);
                return null;
            case ".score":
                recordings[ScoreName(source)] = cache.GetOrMake(BuildCache.Key("sound 1", SynthVersion, source.Hash), () => Play(source));
                return null;
            case ".xml":
                var kind = XDocument.Parse(source.Text).Root!.Name.LocalName switch { "clips" => AssetKind.Clips, "styles" => AssetKind.Text, _ => AssetKind.View };
                return new Asset(source, source.LogicalPath, kind, Encoding.UTF8.GetBytes(source.Text));
            case ".csv":
                if (TableImporter.ClassOf(source.Name) is { } tableClass)
                    return new Asset(source, source.LogicalPath, AssetKind.Table, TableImporter.Read(source, faults).ToBytes(), tableClass);
                faults.Add(source, 1, $"there is no class Entity{source.Name.Split('_')[0]} for this table.");
                return null;
            case ".json":
                using (var json = RecordImporter.Parse(source.Bytes))
                {
                    var recordClass = RecordImporter.ClassOf(source, json.RootElement);
                    if (ComponentTypes.FindAsset(recordClass) is not null)
                        return new Asset(source, source.LogicalPath, AssetKind.Record, RecordImporter.Compact(json.RootElement), recordClass);
                    faults.Add(source, 1, $"there is no class {recordClass} for this record.");
                    return null;
                }
            case ".txt":
                return new Asset(source, source.LogicalPath, AssetKind.Text, source.Bytes);
            case ".ref":
                return new Asset(source, source.LogicalPath, AssetKind.Reference, Encoding.UTF8.GetBytes(source.Text.Trim()));
            default:
                faults.Add(source, 1, $"nothing is made of {source.Extension} files.");
                return null;
        }
    }

    private static Asset CompleteFigure(Asset figure, IReadOnlyDictionary<string, Vector2> offsets)
    {
        using var json = RecordImporter.Parse(figure.Source.Bytes);
        // "Stories/CharacterConfig/S001/S001_Anna.cfg" has its pieces in "Stories/Sprites/S001/S001_Anna/".
        var folder = figure.Path.Replace("/CharacterConfig/", "/Sprites/")[..^".cfg".Length] + "/";
        var pieces = offsets.Where(piece => piece.Key.StartsWith(folder)).Select(piece => (piece.Key[folder.Length..], piece.Value / Sprite.PixelsPerUnit));
        return figure with { Bytes = FigureImporter.Complete(json.RootElement, pieces) };
    }
}
