using System.Text.RegularExpressions;

namespace Quorvel.Assets;

/// <summary>
/// Finds figures by lists of their own, one for each story, which came with the program. For tools that have nothing of a story
/// but its figures: they make <see cref="LoadAsset"/> the source of <see cref="ResourcesAsset"/>. The game itself doesn't. Main thread.
/// </summary>
public static partial class CharacterAssetLoader
{
    private const string _bundleRoot = "CharacterBundles/ResourcesAsset/Android";

    private static readonly Dictionary<string, AssetManifest?> _manifests = [];

    /// <summary>The lists are read anew when they are needed next.</summary>
    public static void ResetManifests() => _manifests.Clear();

    /// <summary>Null with a log line for what isn't here.</summary>
    /// <param name="relativePath">With the story's code as one of its folders.</param>
    public static EngineObject? LoadAsset(Type type, string relativePath)
    {
        if (ManifestOf(relativePath) is { } manifest && manifest.ContainsAsset(relativePath))
        {
            var bundle = AssetBundleLoader.LoadBundle(manifest.GetAssetInfo(relativePath)!.bundle,
                path => manifest.ContainsBundle(path) ? manifest.GetBundleInfo(path) : null, nameof(CharacterAssetLoader));
            return bundle?.Load(type, Path.GetFileName(relativePath));
        }
        LogUtil.Error($"[CharacterAssetLoader] LoadAsset null asset info: {relativePath}");
        return null;
    }

    private static AssetManifest? ManifestOf(string path)
    {
        if (StoryCode().Match(path) is not { Success: true } match)
            return null;
        var code = match.Groups[1].Value;
        if (_manifests.TryGetValue(code, out var known))
            return known;
        SimpleSingletons.Add(ResetManifests);
        return _manifests[code] = StreamingAssetsUtil.ReadAllBytes($"{_bundleRoot}/{code}.TotalAssetManifest.json") is { } json ? AssetManifest.Read(json) : null;
    }

    [GeneratedRegex("/([A-Z0-9]{3,4})/")]
    private static partial Regex StoryCode();
}
