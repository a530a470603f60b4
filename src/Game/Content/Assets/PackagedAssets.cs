using System.Text;
using System.Text.Json;
using Quorvel;
using Quorvel.CoreUtil;

/// <summary>
/// The content that comes with the program, read where it lies: the base pack holds one scrambled bundle behind the other, the manifest
/// beside it says which asset is in which.
/// </summary>
public sealed class PackagedAssets
{
    public const string PackPath = "ResourcesAsset/LocalBase.bin", ManifestPath = "ResourcesAsset/AssetManifest.json";

    private readonly string pack;
    private readonly Dictionary<string, string> assets = [];
    private readonly Dictionary<string, (long Offset, int Length)> places = [];
    private readonly Dictionary<string, Bundle?> bundles = [];

    /// <summary>Views and data are asked for again and again; pictures go when nothing shows them.</summary>
    private readonly Dictionary<(Type Type, string Path), EngineObject> kept = [];

    private PackagedAssets(string pack) => this.pack = pack;

    public IEnumerable<string> PathsOf(AssetKind kind) => assets
        .Where(asset => BundleOf(asset.Value)?.Contains(kind, NameOf(asset.Key)) == true)
        .Select(static asset => asset.Key);

    /// <summary>Null with one log line when the folder has no content, or damaged content.</summary>
    public static PackagedAssets? Open(string folder)
    {
        try
        {
            var opened = new PackagedAssets(Path.Combine(folder, PackPath));
            opened.FindBundles();
            opened.ReadManifest(File.ReadAllBytes(Path.Combine(folder, ManifestPath)));
            return opened;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or JsonException or FormatException or InvalidOperationException or KeyNotFoundException)
        {
            LogUtil.Error($"[PackagedAssets] The content in {folder} can't be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>Null for what is not there.</summary>
    public EngineObject? Find(Type type, string path)
    {
        if (kept.TryGetValue((type, path), out var known) && known.Alive())
            return known;
        if (!assets.TryGetValue(path, out var md5) || BundleOf(md5) is not { } bundle)
            return null;
        // Some paths only name another asset.
        if ((bundle.Load(type, NameOf(path)) ?? bundle.Load<AssetReference>(NameOf(path))?.Get(type)) is not { } found)
            return null;
        if (found is not (Sprite or SpriteWrapper or Texture))
            kept[(type, path)] = found;
        return found;
    }

    private static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    private Bundle? BundleOf(string md5)
    {
        if (bundles.TryGetValue(md5, out var known))
            return known;
        return bundles[md5] = places.TryGetValue(md5, out var place) ? Bundle.LoadPacked(pack, place.Offset, place.Length, SimpleEncryptUtil.DefaultKey) : null;
    }

    private void FindBundles()
    {
        using var stream = new FileStream(pack, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1);
        using var reader = new BinaryReader(stream, Encoding.UTF8);
        while (stream.Position < stream.Length)
        {
            var md5 = reader.ReadString();
            var length = reader.ReadInt32();
            if (length < 0 || length > stream.Length - stream.Position)
                throw new EndOfStreamException("the base pack is cut off");
            places[md5] = (stream.Position, length);
            stream.Position += length;
        }
    }

    private void ReadManifest(byte[] json)
    {
        using var manifest = JsonDocument.Parse(json);
        var md5s = manifest.RootElement.GetProperty("Bundles").EnumerateArray().Select(static bundle => bundle.GetProperty("md5").GetString()!).ToList();
        foreach (var asset in manifest.RootElement.GetProperty("Assets").EnumerateArray())
            if (asset.GetProperty("bundle").GetInt32() is var index && index >= 0 && index < md5s.Count)
                assets[asset.GetProperty("path").GetString()!] = md5s[index];
    }
}
