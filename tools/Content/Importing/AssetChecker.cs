using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Quorvel.UI;

namespace Fablet.Content;

/// <summary>
/// Reads every view, clip, record and table as the game will, and notes what each refers to. One that was right stays so until it, the
/// code, the styles or a view that it uses has changed.
/// </summary>
internal sealed class AssetChecker
{
    private readonly IReadOnlyDictionary<string, List<Asset>> assets;
    private readonly BuildCache cache;
    private readonly Faults faults;
    private readonly ViewStyles styles = ViewStyles.None;
    private readonly string circumstances;
    private readonly Dictionary<string, SceneObject> templates = [];
    private readonly Stack<HashSet<(Type Type, string Path)>> readers = [];
    private readonly HashSet<string> inProgress = [];

    public AssetChecker(IReadOnlyDictionary<string, List<Asset>> assets, BuildCache cache, string codeVersion, Faults faults)
    {
        (this.assets, this.cache, this.faults) = (assets, cache, faults);
        var source = assets.GetValueOrDefault(AssetSource.StylesPath)?.Find(static asset => asset.Kind == AssetKind.Text)?.Source;
        circumstances = BuildCache.Key("check 1", codeVersion, source?.Hash ?? "");
        if (source is not null)
            try { styles = ViewStyles.Parse(source.Text, source.Shown); }
            catch (FormatException fault) { faults.AddRange([fault.Message]); }
            catch (System.Xml.XmlException fault) { faults.Add(source, fault.LineNumber, fault.Message); }
    }

    public void Check(Asset asset)
    {
        if (asset.Kind is AssetKind.Text or AssetKind.Picture or AssetKind.Atlas)
            return;
        var key = BuildCache.Key(circumstances, asset.Source.Hash, asset.Path);
        if (cache.Find(key) is { } known && Recall(known) is { } references)
        {
            asset.References = references;
            return;
        }

        var found = new HashSet<(Type Type, string Path)>();
        var own = new List<string>();
        readers.Push(found);
        Read(asset, own);
        readers.Pop();
        faults.AddRange(own);
        asset.References = [.. found.Select(static reference => reference.Path).Distinct().Order(StringComparer.Ordinal)];
        if (own.Count == 0)
            cache.Store(key, Encoding.UTF8.GetBytes(string.Join('\n', found.OrderBy(static reference => reference.Path, StringComparer.Ordinal)
                .Select(reference => $"{reference.Type.FullName}\t{reference.Path}\t{Identity(reference.Type.FullName!, reference.Path)}"))));
    }

    /// <summary>Null when something that the asset refers to is no longer what it was.</summary>
    private string[]? Recall(byte[] known)
    {
        var lines = Encoding.UTF8.GetString(known).Split('\n', StringSplitOptions.RemoveEmptyEntries);
        var paths = new string[lines.Length];
        for (var i = 0; i < lines.Length; i++)
        {
            var parts = lines[i].Split('\t');
            if (Identity(parts[0], parts[1]) != parts[2])
                return null;
            paths[i] = parts[1];
        }
        return [.. paths.Distinct()];
    }

    /// <summary>A used view counts with its text, everything else by being there.</summary>
    private string Identity(string type, string path) => assets.GetValueOrDefault(path) is { } candidates
        ? string.Join(' ', candidates.Select(static asset => asset.Kind == AssetKind.View ? asset.Source.Hash : asset.Kind.ToString()))
        : "";

    private void Read(Asset asset, List<string> own)
    {
        switch (asset.Kind)
        {
            case AssetKind.View:
                ReadView(asset, own);
                break;
            case AssetKind.Clips:
                AnimationParser.Parse(asset.Source.Text, asset.Source.Shown, path => Find(typeof(Sprite), path) as Sprite, out var clipFaults);
                own.AddRange(clipFaults);
                break;
            case AssetKind.Record when asset.Type is { } type:
                using (var json = RecordImporter.Parse(asset.Source.Bytes))
                    RecordReader.Fill(FieldPlan.Of(type).New<object>(), json.RootElement, asset.Source.Shown, Find, own);
                break;
            case AssetKind.Table when asset.Type is { } type:
                TableData.Read(asset.Bytes).Fill(type, asset.Source.Shown, Find, own);
                break;
            case AssetKind.Reference:
                if (Find(typeof(EngineObject), Encoding.UTF8.GetString(asset.Bytes)) is null)
                    own.Add($"{asset.Source.Shown}:1: there is no \"{Encoding.UTF8.GetString(asset.Bytes)}\".");
                break;
        }
    }

    private SceneObject? ReadView(Asset asset, List<string> own)
    {
        if (templates.TryGetValue(asset.Path, out var known))
            return known;
        if (!inProgress.Add(asset.Path))
        {
            own.Add($"{asset.Source.Shown}:1: this view uses itself.");
            return null;
        }
        var template = ViewReader.Read(asset.Source.Text, asset.Source.Shown, new ViewContext { Styles = styles, FindAsset = Find, SetText = UITextLocalization.Author }, out var viewFaults);
        own.AddRange(viewFaults);
        inProgress.Remove(asset.Path);
        return templates[asset.Path] = template;
    }

    /// <summary>Something of the right class stands for the asset: pictures aren't decoded for a check.</summary>
    private EngineObject? Find(Type type, string path)
    {
        if (assets.GetValueOrDefault(path)?.Find(asset => Fits(asset, type)) is not { } asset)
            return null;
        if (readers.TryPeek(out var references))
            references.Add((type, path));
        return asset.Kind switch
        {
            AssetKind.View => Used(asset),
            AssetKind.Picture when type == typeof(SpriteWrapper) => new SpriteWrapper(Blank(asset)),
            AssetKind.Picture when type == typeof(Texture) => Blank(asset).Texture,
            AssetKind.Picture => Blank(asset),
            AssetKind.Text => new TextAsset(asset.Bytes),
            AssetKind.Clips => AnimationParser.Parse(asset.Source.Text, asset.Path, null, out _),
            AssetKind.Reference => Find(type, Encoding.UTF8.GetString(asset.Bytes)),
            AssetKind.Record or AssetKind.Table => FieldPlan.Of(asset.Type!).New<EngineObject>(),
            _ => null,
        };

        SceneObject? Used(Asset view)
        {
            // What it refers to itself is noted when it is checked on its own.
            readers.Push([]);
            var usedFaults = new List<string>();
            var template = ReadView(view, usedFaults);
            faults.AddRange(usedFaults);
            readers.Pop();
            return template;
        }
    }

    private static bool Fits(Asset asset, Type type) =>
        asset.Kind == AssetKind.Reference || asset.Kind == AssetKind.Picture && (type == typeof(SpriteWrapper) || type == typeof(Texture))
        || asset.Type is { } made && type.IsAssignableFrom(made);

    private static Sprite Blank(Asset asset)
    {
        var picture = StoredPicture.Read(asset.Bytes);
        return new Sprite(NoTexture, new SkiaSharp.SKRectI(0, 0, picture.Width, picture.Height)) { Name = asset.Name, Size = picture.Size, Pivot = picture.Pivot, Border = picture.Border };
    }

    private static Texture NoTexture { get; } = new(SkiaSharp.SKImage.FromBitmap(new SkiaSharp.SKBitmap(1, 1)));
}
