using System.Text.Json;

namespace Quorvel.Assets;

/// <summary>The bundles of one region, or of the program itself, and the assets in them.</summary>
public sealed class AssetManifest
{
    private readonly Dictionary<string, BundleInfo> _dictBundles = [];
    private readonly Dictionary<string, AssetInfo> _dictAssets = [];

    private readonly List<BundleInfo> bundles = [];

    /// <summary>In the file's order.</summary>
    public IReadOnlyList<BundleInfo> Bundles => bundles;

    /// <summary>In the file's order, each path once.</summary>
    public IReadOnlyCollection<AssetInfo> Assets => _dictAssets.Values;

    /// <summary>Of two entries with the same path the later one counts.</summary>
    /// <exception cref="InvalidDataException">The text is no manifest, or names files outside of the content folder.</exception>
    public static AssetManifest Read(ReadOnlyMemory<byte> json)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            var root = document.RootElement;
            var manifest = new AssetManifest();
            foreach (var bundle in Entries(root, "Bundles"))
                manifest.AddBundle(BundleInfo.Read(bundle));
            foreach (var asset in Entries(root, "Assets"))
            {
                var path = asset.GetProperty("path").GetString()!;
                var bundle = manifest.Bundles[asset.GetProperty("bundle").GetInt32()];
                manifest.AddAsset(new AssetInfo(path, bundle.path, asset.TryGetProperty("isRef", out var isRef) && isRef.GetBoolean()));
            }
            return manifest;
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException or KeyNotFoundException or FormatException or ArgumentException)
        {
            throw new InvalidDataException($"This is no asset manifest: {fault.Message}", fault);
        }
    }

    /// <summary>One manifest of several. Where they share a path, the later ones count.</summary>
    public static AssetManifest MergeManifests(IEnumerable<AssetManifest> manifests)
    {
        var merged = new AssetManifest();
        foreach (var manifest in manifests)
        {
            manifest.bundles.ForEach(bundle => merged.AddBundle(bundle));
            foreach (var asset in manifest.Assets)
                merged.AddAsset(asset);
        }
        return merged;
    }

    /// <returns>The bundle's place in the list.</returns>
    public int AddBundle(BundleInfo bundle)
    {
        bundles.Add(bundle);
        _dictBundles[bundle.path] = bundle;
        return bundles.Count - 1;
    }

    public void AddAsset(AssetInfo asset) => _dictAssets[asset.path] = asset;

    /// <summary>Null with a log line when there is no such asset.</summary>
    public AssetInfo? GetAssetInfo(string relativePath)
    {
        if (_dictAssets.TryGetValue(relativePath, out var asset))
            return asset;
        LogUtil.Error($"[AssetBundleLoader] GetAssetInfo {relativePath} is null");
        return null;
    }

    /// <summary>Null with a log line when there is no such bundle.</summary>
    public BundleInfo? GetBundleInfo(string relativePath)
    {
        if (_dictBundles.TryGetValue(relativePath, out var bundle))
            return bundle;
        LogUtil.Error($"[AssetBundleLoader] GetBundleInfo {relativePath} is null");
        return null;
    }

    /// <summary>The bundle that holds the asset. Null with a log line when there is none.</summary>
    public BundleInfo? GetBundleOf(string asset) => GetAssetInfo(asset) is { } info ? GetBundleInfo(info.bundle) : null;

    public bool ContainsBundle(string relativePath) => _dictBundles.ContainsKey(relativePath);

    public bool ContainsAsset(string relativePath) => _dictAssets.ContainsKey(relativePath);

    private static IEnumerable<JsonElement> Entries(JsonElement root, string name) =>
        root.TryGetProperty(name, out var list) && list.ValueKind == JsonValueKind.Array ? list.EnumerateArray() : [];
}

/// <param name="bundle">The path of the bundle that holds the asset.</param>
/// <param name="isRef">The bundle only says where the asset is.</param>
public sealed record AssetInfo(string path, string bundle, bool isRef);
