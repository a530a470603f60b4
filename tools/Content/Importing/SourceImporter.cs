using System.Collections.Concurrent;
using System.Numerics;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;
using Fablet.Engine;
using Fablet.Synth.Files;
using Fablet.Synth.Mixing;
using Fablet.Synth.Scores;

namespace Fablet.Content;

/// <summary>Makes assets of single files, many at once.</summary>
/// <param name="heardScores">Only these are played; the others are read, to find their mistakes.</param>
internal sealed class SourceImporter(BuildCache cache, IReadOnlySet<string> heardScores, Faults faults)
{
    private static readonly string SynthVersion = typeof(Studio).Module.ModuleVersionId.ToString();

    private readonly ConcurrentDictionary<string, byte[]> recordings = new();

    /// <summary>How far the visible part of each picture lies from the middle of its canvas, in pixels.</summary>
    private readonly ConcurrentDictionary<string, Vector2> offsets = new();

    /// <summary>By score, such as "music/harbour".</summary>
    public IReadOnlyDictionary<string, byte[]> Recordings => recordings;

    public static string ScoreName(SourceFile score) => score.LogicalPath["Sound/".Length..];

    public List<Asset> Import(IReadOnlyList<SourceFile> sources)
    {
        var imported = new Asset?[sources.Count];
        // Music and the largest drawings first, so that no core is left with one at the end.
        IEnumerable<int> order = Enumerable.Range(0, sources.Count).OrderByDescending(index => sources[index].LogicalPath.StartsWith("Sound/music/"))
            .ThenByDescending(index => new FileInfo(sources[index].File).Length);
        // A song or a large drawing takes hundreds of megabytes while it is made, and other builds may run beside this one.
        var bounds = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(2, Environment.ProcessorCount * 3 / 4) };
        Parallel.ForEach(Partitioner.Create(order, EnumerablePartitionerOptions.NoBuffering), bounds, index =>
        {
            var source = sources[index];
            try { imported[index] = Import(source); }
            catch (XmlException fault) { faults.Add(source, fault.LineNumber, fault.Message); }
            catch (JsonException fault) { faults.Add(source, (int)(fault.LineNumber ?? 0) + 1, fault.Message.Split(" LineNumber")[0]); }
            catch (ScoreException fault) { faults.AddRange(fault.Message.Split('\n')); }
            // Whatever it is, the other files are still read.
            catch (Exception fault) { faults.Add(source, 1, $"{fault.Message.TrimEnd('.')}."); }
        });
        // What refers to a picture that can't be drawn isn't wrong itself.
        for (var i = 0; i < sources.Count; i++)
            if (imported[i] is null && sources[i].Extension == ".svg")
                imported[i] = new Asset(sources[i], sources[i].LogicalPath, AssetKind.Picture, new StoredPicture(1, 1, Vector2.One, Vector2.Zero, default, []).ToBytes());
        return [.. Gather([.. imported.OfType<Asset>()])];
    }

    private Asset? Import(SourceFile source)
    {
        switch (source.Extension)
        {
            case ".svg":
                return new Asset(source, source.LogicalPath, AssetKind.Picture, Draw(source));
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
                return TableImporter.ClassOf(source.Name) is { } tableClass
                    ? new Asset(source, source.LogicalPath, AssetKind.Table, TableImporter.Read(source, faults).ToBytes(), tableClass)
                    : throw new FormatException($"there is no class Entity{source.Name.Split('_')[0]} for this table");
            case ".json":
                using (var json = RecordImporter.Parse(source.Bytes))
                    return RecordImporter.ClassOf(source, json.RootElement) is var recordClass && ComponentTypes.FindAsset(recordClass) is not null
                        ? new Asset(source, source.LogicalPath, AssetKind.Record, RecordImporter.Compact(json.RootElement), recordClass)
                        : throw new FormatException($"there is no class {recordClass} for this record");
            case ".txt" when ChapterImporter.IsNamedAsChapter(source):
                throw new FormatException("a chapter's file ends with .fablet, not with .txt");
            case ".txt":
                return new Asset(source, source.LogicalPath, AssetKind.Text, source.Bytes);
            case ".ref":
                return new Asset(source, source.LogicalPath, AssetKind.Reference, Encoding.UTF8.GetBytes(source.Text.Trim()));
            default:
                throw new FormatException($"nothing is made of {source.Extension} files");
        }
    }

    private byte[] Draw(SourceFile source)
    {
        var key = BuildCache.Key(PictureImporter.Version, source.Hash, PictureImporter.IsFigurePiece(source.LogicalPath) ? "figure" : "");
        var bytes = cache.GetOrMake(key, () =>
        {
            var picture = PictureImporter.Import(source, out var offset);
            return [.. BitConverter.GetBytes(offset.X), .. BitConverter.GetBytes(offset.Y), .. picture.ToBytes()];
        });
        offsets[source.LogicalPath] = new Vector2(BitConverter.ToSingle(bytes, 0), BitConverter.ToSingle(bytes, 4));
        return bytes[8..];
    }

    private static byte[] Play(SourceFile score)
    {
        using var stream = new MemoryStream();
        OggFile.Write(stream, Studio.Record(ScoreReader.Read(score.Text, score.Shown)));
        return stream.ToArray();
    }

    /// <summary>Pictures in a folder TA_… become one atlas, a figure gets the list of its pieces, and the lobby that of its pictures.</summary>
    private IEnumerable<Asset> Gather(IReadOnlyList<Asset> imported)
    {
        foreach (var group in imported.GroupBy(AtlasOf))
            if (group.Key is not null)
            {
                var atlas = SpriteAtlas.Pack(group.Select(static asset => (asset.Name, asset.Bytes)));
                yield return new Asset(group.First().Source, group.Key + "@1.0", AssetKind.Atlas, atlas);
            }
            else
                foreach (var asset in group)
                    yield return asset.ClassName switch
                    {
                        "CharacterComponents" => CompleteFigure(asset, imported),
                        "CardsConfig" => asset with { Bytes = CardsImporter.Complete(asset.Bytes, imported.Select(static asset => asset.Path)) },
                        _ => asset,
                    };

        static string? AtlasOf(Asset asset) =>
            asset.Kind == AssetKind.Picture && asset.Path.Split('/') is [.., var folder, _] && folder.StartsWith("TA_")
                ? asset.Path[..asset.Path.LastIndexOf('/')] : null;
    }

    private Asset CompleteFigure(Asset figure, IReadOnlyList<Asset> imported)
    {
        using var json = JsonDocument.Parse(figure.Bytes);
        // The game looks for the pieces where "atlasName" says. A copied file still names another figure, perhaps of a story that isn't there.
        var own = "TA_" + figure.Source.Name.Split('.')[0];
        if (figure.Path.StartsWith("Stories/") && json.RootElement.TryGetProperty("atlasName", out var named) && named.GetString() != own)
            faults.Add(figure.Source, figure.Source.LineOf("\"atlasName\""), $"\"atlasName\" must be \"{own}\", as the file is called.");
        // "Stories/CharacterConfig/S001/S001_Anna.cfg" has its pieces in "Stories/Sprites/S001/S001_Anna/"; the player's own figures lie beside theirs.
        var folder = figure.Path.StartsWith("UserImage/") ? figure.Path[..(figure.Path.LastIndexOf('/') + 1)]
            : figure.Path.Replace("/CharacterConfig/", "/Sprites/")[..^".cfg".Length] + "/";
        var borrowed = imported.Where(asset => asset.Kind == AssetKind.Reference && asset.Path.StartsWith(folder))
            .Select(asset => (asset.Name, offsets.GetValueOrDefault(Encoding.UTF8.GetString(asset.Bytes)) / Sprite.PixelsPerUnit));
        var drawn = offsets.Where(piece => piece.Key.StartsWith(folder))
            .Select(static piece => (piece.Key[(piece.Key.LastIndexOf('/') + 1)..], piece.Value / Sprite.PixelsPerUnit));
        if (figure.Path.StartsWith("Stories/"))
            CheckLook(figure.Source, json.RootElement, [.. imported.Where(asset => asset.Path.StartsWith(folder))]);
        return figure with { Bytes = FigureImporter.Complete(json.RootElement, drawn.Concat(borrowed)) };
    }

    /// <summary>Somebody would stand there undressed, or with the face beside the head.</summary>
    private void CheckLook(SourceFile source, JsonElement authored, List<Asset> pieces)
    {
        // Readers see through the eyes of most main characters, who have no pieces.
        if (pieces.Count == 0)
            return;
        var figure = new CharacterComponents();
        // What else is wrong with the file is told when the file is checked itself.
        RecordReader.Fill(figure, authored, source.Shown, null, []);
        if (figure.defaultOutfit.Length > 0 && figure.GetOutfitComposite(figure.defaultOutfit) is null)
        {
            var meant = Faults.Meant(figure.defaultOutfit, figure.outfits.Select(static outfit => outfit.Outfit));
            faults.Add(source, source.LineOf("\"defaultOutfit\""), $"there is no outfit {figure.defaultOutfit}.{meant}");
        }
        foreach (var (field, option, piece) in FigureImporter.PiecesOf(figure))
            if (!pieces.Exists(drawn => drawn.Name.StartsWith(piece, StringComparison.Ordinal)))
            {
                var place = Regex.Match(source.Text, $"{field}\"\\s*:[^:]*\"{Regex.Escape(option)}\"").Value;
                faults.Add(source, source.LineOf(place), $"there is no piece {piece}.{Faults.Meant(piece, pieces.Select(static drawn => drawn.Name))}");
            }
        var canvases = pieces.GroupBy(static piece => PictureImporter.CanvasOf(piece.Source)).Where(static canvas => canvas.Key is not null)
            .OrderByDescending(static canvas => canvas.Count()).ToList();
        foreach (var canvas in canvases.Skip(1))
            foreach (var piece in canvas)
                faults.Add(piece.Source, 1, $"this piece is drawn on {canvas.Key}, the others on {canvases[0].Key}: it would hang in the wrong place.");
    }
}
