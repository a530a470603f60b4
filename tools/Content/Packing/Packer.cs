using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Quorvel.CoreUtil;

namespace Fablet.Content;

/// <summary>Puts assets into bundles and writes the two trees: what comes with the program, and what a content host serves.</summary>
internal sealed class Packer(BuildCache cache, string output, Faults faults)
{
    public const string ConfigFolder = "channels/gp/config/release", ResourceFolder = "channels/gp/res", AudioFolder = "shared/audio";

    private readonly HashSet<string> written = [];
    private readonly Dictionary<string, Placement> places = [];
    private List<IGrouping<Placement, Asset>> groups = [];

    /// <summary>Sorts the assets into bundles; what doesn't fit together is told in the faults.</summary>
    public void Arrange(IReadOnlyCollection<Asset> assets, IReadOnlyCollection<string> storyCodes)
    {
        foreach (var asset in assets)
            places[asset.Path] = Placement.Of(asset.Path, storyCodes);
        groups = [.. assets.Select(asset => (Place: places[asset.Path], Asset: asset)).Concat(Copies(assets, storyCodes)).Distinct()
            .GroupBy(static packed => packed.Place, static packed => packed.Asset).OrderBy(static group => group.Key.Bundle, StringComparer.Ordinal)];
        CheckNames();
        CheckBorrowed(assets, storyCodes);
        CheckCircles();
    }

    /// <summary>A cover shows before its story is here: what it shares with the story travels with both.</summary>
    private IEnumerable<(Placement Place, Asset Asset)> Copies(IReadOnlyCollection<Asset> assets, IReadOnlyCollection<string> storyCodes)
    {
        var byPath = assets.ToLookup(static asset => asset.Path);
        return assets.Where(asset => !storyCodes.Contains(places[asset.Path].Region)).SelectMany(asset => Shared(asset).Select(shared => (places[asset.Path], shared)));

        IEnumerable<Asset> Shared(Asset asset) => asset.References.Where(path => places.TryGetValue(path, out var place) && storyCodes.Contains(place.Region))
            .SelectMany(path => byPath[path]).SelectMany(shared => Shared(shared).Prepend(shared));
    }

    /// <param name="isBuilt">The other regions come with the next build, and the list of regions says so.</param>
    public void Pack(IReadOnlyCollection<string> storyCodes, Predicate<string> isBuilt, IReadOnlyList<(string Region, long Build)> otherRegions)
    {
        var packed = new ManifestBundle[groups.Count];
        Parallel.For(0, groups.Count, index => packed[index] = PackBundle(groups[index]));

        var packaged = new Manifest();
        var regions = new List<object>();
        foreach (var region in (string[])[Placement.Base, Placement.Card, Placement.Peripheral, .. storyCodes.Order(StringComparer.Ordinal).Where(code => isBuilt(code))])
        {
            var manifest = new Manifest();
            for (var i = 0; i < groups.Count; i++)
                if (groups[i].Key.Region == region)
                {
                    Add(manifest, packed[i], groups[i]);
                    if (Placement.IsPackaged(region, storyCodes))
                        Add(packaged, packed[i], groups[i]);
                }
            var json = manifest.ToJson();
            var build = Manifest.BuildNumber(json);
            regions.Add(new { name = region, build });
            Write($"host/{ResourceFolder}/{region}/AssetManifest.{build}.json.gz", Manifest.Compress(json));
        }
        regions.AddRange(otherRegions.Select(static region => new { name = region.Region, build = region.Build }));
        Write($"host/{ConfigFolder}/manifest.1.json", storyCodes.All(code => isBuilt(code))
            ? JsonSerializer.SerializeToUtf8Bytes(new { regions })
            : JsonSerializer.SerializeToUtf8Bytes(new { regions, isGrowing = true }));
        if (Write("packaged/ResourcesAsset/AssetManifest.json", packaged.ToJson()) | !File.Exists(PathOf("packaged/ResourcesAsset/LocalBase.bin")))
            WriteBasePack(packaged.Bundles);
        written.Add("packaged/ResourcesAsset/LocalBase.bin");
    }

    /// <summary>True when the file is new or has changed.</summary>
    public bool Write(string relativePath, byte[] bytes)
    {
        lock (written)
            written.Add(relativePath);
        var path = PathOf(relativePath);
        if (File.Exists(path) && new FileInfo(path).Length == bytes.Length && File.ReadAllBytes(path).AsSpan().SequenceEqual(bytes))
            return false;
        SafeFile.Replace(path, bytes);
        return true;
    }

    /// <summary>What earlier builds wrote and this one has not.</summary>
    public void RemoveOldFiles()
    {
        foreach (var folder in (string[])["host", "packaged", "server"])
            if (Directory.Exists(PathOf(folder)))
                foreach (var file in Directory.EnumerateFiles(PathOf(folder), "*", SearchOption.AllDirectories))
                    if (!written.Contains(Path.GetRelativePath(output, file).Replace('\\', '/')))
                        File.Delete(file);
    }

    private string PathOf(string relativePath) => Path.Combine(output, relativePath);

    private static void Add(Manifest manifest, ManifestBundle bundle, IEnumerable<Asset> assets)
    {
        manifest.Bundles.Add(bundle);
        // A picture and the scene that shows it may share a path: the type tells them apart.
        foreach (var samePath in assets.GroupBy(static asset => asset.Path))
            manifest.Assets.Add(new ManifestAsset(samePath.Key, manifest.Bundles.Count - 1, isRef: samePath.All(static asset => asset.Kind == AssetKind.Reference)));
    }

    private ManifestBundle PackBundle(IGrouping<Placement, Asset> group)
    {
        var items = group.OrderBy(static asset => asset.Path, StringComparer.Ordinal).ThenBy(static asset => asset.Kind).ToList();
        var key = BuildCache.Key(["bundle 2", group.Key.Bundle, .. items.Select(static item =>
            $"{item.Kind} {item.Name} {item.ClassName} {System.IO.Hashing.XxHash128.HashToUInt128(item.Bytes)}")]);
        var bundle = cache.Find(key) is { } facts ? JsonSerializer.Deserialize<ManifestBundle>(facts)! : null;
        // The file lies where the host serves it.
        if (bundle is null || !File.Exists(PathOf(ServedPath(bundle))))
        {
            var content = items.Select(static item => new BundleItem(item.Kind, item.Name, item.ClassName, item.Bytes));
            var bytes = BundleWriter.Write(group.Key.Bundle, [.. content], out var crc);
            var scrambled = SimpleEncryptUtil.Encrypt(bytes)!;
            bundle = new ManifestBundle(group.Key.Bundle, group.Key.Region,
                DigestUtility.MD5(bytes), DigestUtility.MD5(scrambled), bytes.Length, scrambled.Length, 0, crc, []);
            SafeFile.Replace(PathOf(ServedPath(bundle)), scrambled);
            cache.Store(key, JsonSerializer.SerializeToUtf8Bytes(bundle));
        }
        lock (written)
            written.Add(ServedPath(bundle));
        return bundle with { region = group.Key.Region, deps = Needed(group) };
    }

    private static string ServedPath(ManifestBundle bundle) => $"host/{ResourceFolder}/{bundle.region}/{bundle.path}_{bundle.md5}";

    private string[] Needed(IGrouping<Placement, Asset> group)
    {
        var others = group.SelectMany(static asset => asset.References).Where(places.ContainsKey).Except(group.Select(static asset => asset.Path));
        return [.. others.Select(path => places[path].Bundle).Where(bundle => bundle != group.Key.Bundle).Distinct().Order(StringComparer.Ordinal)];
    }

    /// <summary>Records of md5 and scrambled bundle, one behind the other.</summary>
    private void WriteBasePack(IEnumerable<ManifestBundle> bundles)
    {
        var path = PathOf("packaged/ResourcesAsset/LocalBase.bin");
        using (var writer = new BinaryWriter(File.Create(path + ".tmp"), Encoding.UTF8))
            foreach (var bundle in bundles)
            {
                var bytes = File.ReadAllBytes(PathOf(ServedPath(bundle)));
                writer.Write(bundle.md5);
                writer.Write(bytes.Length);
                writer.Write(bytes);
            }
        File.Move(path + ".tmp", path, overwrite: true);
    }

    private void CheckNames()
    {
        foreach (var group in groups)
            foreach (var same in group.GroupBy(static asset => (asset.Kind, asset.ClassName, asset.Name.ToLowerInvariant())))
            {
                var files = same.OrderBy(static asset => asset.Source.Shown, StringComparer.Ordinal).ToList();
                foreach (var other in files.Skip(1))
                    faults.Add(other.Source, 1, $"{files[0].Source.Shown} has the same name in the same bundle ({group.Key.Bundle}).");
            }
    }

    /// <summary>Readers have what all stories share, and the story that they read.</summary>
    private void CheckBorrowed(IEnumerable<Asset> assets, IReadOnlyCollection<string> storyCodes)
    {
        foreach (var asset in assets.Where(asset => storyCodes.Contains(places[asset.Path].Region)))
        {
            var story = places[asset.Path].Region;
            foreach (var path in asset.References)
                if (places.TryGetValue(path, out var place) && place.Region != story && storyCodes.Contains(place.Region))
                    faults.Add(asset.Source, asset.Source.LineOf(path),
                        $"{path} belongs to {place.Region}, which readers of {story} may not have. Copy it into a folder of {story}.");
        }
    }

    /// <summary>A bundle is loaded after all that it needs, so none may need itself.</summary>
    private void CheckCircles()
    {
        var needed = groups.ToDictionary(static group => group.Key.Bundle, Needed);
        var done = new HashSet<string>();
        var way = new List<string>();
        foreach (var group in groups)
            Visit(group.Key.Bundle);

        void Visit(string bundle)
        {
            if (way.Contains(bundle))
            {
                var last = groups.Find(group => group.Key.Bundle == way[^1])!;
                var (culprit, wanted) = last.SelectMany(static asset => asset.References.Select(path => (asset, path)))
                    .First(reference => places.GetValueOrDefault(reference.path).Bundle == bundle);
                faults.Add(culprit.Source, 1, $"this needs {wanted}, and the bundle of that ({bundle}) needs this one's ({way[^1]}).");
            }
            if (!done.Add(bundle))
                return;
            way.Add(bundle);
            foreach (var next in needed[bundle])
                Visit(next);
            way.RemoveAt(way.Count - 1);
        }
    }
}
