using System.Text;
using System.Text.RegularExpressions;
using Fablet.Engine;
using Quorvel.Assets;
using Quorvel.UI;

namespace Fablet.Content;

/// <summary>
/// Reads every view, clip, record and table as the game will, and notes what each refers to. An asset that was right isn't read
/// again before its own source, the code, the styles or a view that it uses has changed.
/// </summary>
internal sealed partial class AssetChecker
{
    private readonly IReadOnlyDictionary<string, List<Asset>> assets;
    private readonly BuildCache cache;
    private readonly Faults faults;
    private readonly ViewStyles styles = ViewStyles.None;
    private readonly bool areStylesWrong;
    private readonly string circumstances;
    private readonly Dictionary<string, Reading> views = [];
    private readonly Stack<HashSet<string>> readers = [];
    private readonly HashSet<string> inProgress = [];
    private readonly Dictionary<string, string> identities = [];

    public AssetChecker(IReadOnlyDictionary<string, List<Asset>> assets, BuildCache cache, string codeVersion, Faults faults)
    {
        (this.assets, this.cache, this.faults) = (assets, cache, faults);
        var source = assets.GetValueOrDefault(AssetSource.StylesPath)?.Find(static asset => asset.Kind == AssetKind.Text)?.Source;
        circumstances = BuildCache.Key("check 3", codeVersion, source?.Hash ?? "");
        if (source is not null)
            try { styles = ViewStyles.Parse(source.Text, source.Shown); }
            catch (FormatException fault) { faults.AddRange([fault.Message]); }
            catch (System.Xml.XmlException fault) { faults.Add(source, fault.LineNumber, fault.Message); }
        areStylesWrong = source is not null && styles == ViewStyles.None;
    }

    public void Check(Asset asset)
    {
        // Without its colours and styles each view would be wrong, too.
        if (areStylesWrong || asset.Kind is AssetKind.Text or AssetKind.Picture or AssetKind.Atlas)
            return;
        var key = BuildCache.Key(circumstances, asset.Source.Hash, asset.Path);
        if (cache.Find(key) is { } known && Recall(known) is { } references)
        {
            asset.References = references;
            return;
        }

        var (_, found, own) = asset.Kind == AssetKind.View ? ReadView(asset) : Read(asset);
        faults.AddRange(own);
        asset.References = [.. found.Order(StringComparer.Ordinal)];
        if (own.Count == 0)
            cache.Store(key, Encoding.UTF8.GetBytes(string.Join('\n', asset.References.Select(path => $"{path}\t{Identity(path)}"))));
    }

    /// <summary>Null when something that the asset refers to is no longer what it was.</summary>
    private string[]? Recall(byte[] known)
    {
        var lines = Encoding.UTF8.GetString(known).Split('\n', StringSplitOptions.RemoveEmptyEntries);
        var paths = new string[lines.Length];
        for (var i = 0; i < lines.Length; i++)
        {
            var parts = lines[i].Split('\t');
            if (Identity(parts[0]) != parts[1])
                return null;
            paths[i] = parts[0];
        }
        return paths;
    }

    /// <summary>Views and clips count with their text, and with that of the views in them, atlases with their names; everything else by being there.</summary>
    private string Identity(string path)
    {
        if (identities.TryGetValue(path, out var known))
            return known;
        // Answers those who come round in a circle.
        identities[path] = "";
        return identities[path] = assets.GetValueOrDefault(path) is not { } candidates ? "" : BuildCache.Key([.. candidates.Select(asset => asset.Kind switch
        {
            AssetKind.View => asset.Source.Hash + string.Concat(UsedView().Matches(asset.Source.Text).Select(use => Identity(use.Groups[1].Value))),
            AssetKind.Clips => asset.Source.Hash,
            AssetKind.Atlas => string.Join(' ', SpriteAtlas.Read(asset.Bytes).Names),
            _ => $"{asset.Kind} {asset.ClassName}",
        })]);
    }

    private Reading Read(Asset asset)
    {
        var (references, own) = (new HashSet<string>(), new List<string>());
        readers.Push(references);
        switch (asset.Kind)
        {
            case AssetKind.Clips:
                AnimationParser.Parse(asset.Source.Text, asset.Source.Shown, path => Find(typeof(Sprite), path) as Sprite, styles, out var clipFaults);
                own.AddRange(clipFaults);
                break;
            case AssetKind.Record when asset.Type is { } type:
                // Records that were made of something else have no lines of their own.
                using (var json = RecordImporter.Parse(asset.Path == asset.Source.LogicalPath ? asset.Source.Bytes : asset.Bytes))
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
        readers.Pop();
        return new Reading(null, references, own);
    }

    /// <summary>Once, whether it is checked itself or used by another view first.</summary>
    private Reading ReadView(Asset asset)
    {
        if (views.TryGetValue(asset.Path, out var known))
            return known;
        if (!inProgress.Add(asset.Path))
            return new Reading(null, [], [$"{asset.Source.Shown}:1: this view uses itself."]);
        var references = new HashSet<string>();
        readers.Push(references);
        var context = new ViewContext { Styles = styles, FindAsset = Find, SetText = UITextLocalization.Author };
        var template = ViewReader.Read(asset.Source.Text, asset.Source.Shown, context, out var viewFaults);
        readers.Pop();
        inProgress.Remove(asset.Path);
        return views[asset.Path] = new Reading(template, references, [.. viewFaults, .. UnheardEvents(asset.Source, template), .. UnsetFieldsOf(asset.Source, template)]);
    }

    private static IEnumerable<string> UnsetFieldsOf(SourceFile source, SceneObject template) =>
        UnsetFields.Of(template).Select(unset => $"{source.Shown}:{source.LineOf("<" + unset.Component)}: {unset.Component} needs \"{unset.Field}\".");

    /// <summary>Clips call methods of the views that they move.</summary>
    private static IEnumerable<string> UnheardEvents(SourceFile source, SceneObject template) =>
        from animator in template.GetAllInChildren<Animator>(includeInactive: true)
        where animator.Clips is not null
        from call in animator.Clips!.Layers.SelectMany(static layer => layer.Clips).SelectMany(static clip => clip.Events).Select(static item => item.Call).Distinct()
        where call.Bind(animator.Object) is null
        select $"{source.Shown}:{source.LineOf($"\"{animator.Clips!.Name}\"")}: {animator.Clips.Name} calls {call}, which no component from here upwards has.";

    /// <summary>Something of the right class stands for the asset: pictures aren't decoded for a check.</summary>
    private EngineObject? Find(Type type, string path)
    {
        if (type == typeof(Sprite) && SpriteAtlas.IsTagged(path, out var tag, out var sprite))
            return FindInAtlas(tag, sprite);
        if (assets.GetValueOrDefault(path)?.Find(asset => Fits(asset, type)) is not { } asset)
            return null;
        if (readers.TryPeek(out var references))
            references.Add(path);
        return asset.Kind switch
        {
            AssetKind.View => Use(asset),
            AssetKind.Picture when type == typeof(SpriteWrapper) => new SpriteWrapper(Blank(asset)),
            AssetKind.Picture when type == typeof(Texture) => Blank(asset).Texture,
            AssetKind.Picture => Blank(asset),
            AssetKind.Text => new TextAsset(asset.Bytes),
            AssetKind.Clips => AnimationParser.Parse(asset.Source.Text, asset.Path, null, styles, out _),
            AssetKind.Reference => Find(type, Encoding.UTF8.GetString(asset.Bytes)),
            AssetKind.Record or AssetKind.Table => FieldPlan.Of(asset.Type!).New<EngineObject>(),
            _ => null,
        };
    }

    private Sprite? FindInAtlas(string tag, string sprite)
    {
        if (SpriteAtlasProxy.PathOf(tag) is not { } path || assets.GetValueOrDefault(path)?.Find(static asset => asset.Kind == AssetKind.Atlas) is not { } atlas)
            return null;
        if (readers.TryPeek(out var references))
            references.Add(path);
        return SpriteAtlas.Read(atlas.Bytes).Names.Contains(sprite) ? new Sprite(NoTexture) { Name = sprite } : null;
    }

    private SceneObject? Use(Asset view)
    {
        var reading = ReadView(view);
        if (reading.Template is null)
            faults.AddRange(reading.Faults);
        return reading.Template;
    }

    private static bool Fits(Asset asset, Type type) =>
        asset.Kind == AssetKind.Reference || asset.Kind == AssetKind.Picture && (type == typeof(SpriteWrapper) || type == typeof(Texture))
        || asset.Type is { } made && type.IsAssignableFrom(made);

    private static Sprite Blank(Asset asset)
    {
        var picture = StoredPicture.Read(asset.Bytes);
        return new Sprite(NoTexture, new PixelArea(0, 0, picture.Width, picture.Height))
        {
            Name = asset.Name, Size = picture.Size, Pivot = picture.Pivot, Border = picture.Border,
        };
    }

    private static Texture NoTexture { get; } = new(SkiaSharp.SKImage.FromBitmap(new SkiaSharp.SKBitmap(1, 1)));

    /// <param name="Template">Null for what is no view.</param>
    private sealed record Reading(SceneObject? Template, HashSet<string> References, List<string> Faults);

    [GeneratedRegex(@"<use\b[^>]*\bview\s*=\s*[""']([^""']+)")]
    private static partial Regex UsedView();
}
