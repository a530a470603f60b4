namespace Quorvel.Assets;

/// <summary>
/// Which assets there are, in which bundles they lie, and which bundles this device has: those that came with the program, read where they
/// lie in the base pack, and those in the persistent folder. The start-up and the loading of a story add what they have fetched. Main thread.
/// </summary>
public static class AssetBundleLoader
{
    private static readonly Dictionary<string, AssetInfo> assets = [];
    private static readonly Dictionary<string, BundleInfo> bundles = [];
    private static readonly HashSet<string> opening = [];

    /// <summary>Views and data are asked for again and again; pictures go when nothing shows them.</summary>
    private static readonly Dictionary<(Type Type, string Path), EngineObject> kept = [];

    /// <summary>Kept for earlier scenes. What something still holds is the same for whoever asks again; the rest may go.</summary>
    private static readonly Dictionary<(Type Type, string Path), WeakReference<EngineObject>> dormant = [];

    private static BasePack? pack;

    /// <summary>By logical path; a manifest that came later replaces the entries of earlier ones.</summary>
    public static IReadOnlyDictionary<string, AssetInfo> AssetList => assets;

    /// <summary>What can be loaded now.</summary>
    public static IReadOnlyCollection<BundleInfo> DownloadedBundles => bundles.Values;

    /// <summary>Of the content, as the game server names it; below 0 until then.</summary>
    public static int UpdateId { get; set; } = -1;

    /// <summary>Of the list of regions; below 0 until the game server has named it.</summary>
    public static int AssetManifestId { get; set; } = -1;

    /// <summary>Switches of the game server.</summary>
    public static ulong VersionFlag2 { get; set; }

    public static int ResVersion => Math.Max(0, UpdateId);

    /// <summary>What the content host has. Null until it has told.</summary>
    public static ManifestInfo? ManifestInfo { get; set; }

    /// <summary>Of what came with the program.</summary>
    public static AssetManifest? LocalAssetManifest { get; private set; }

    /// <summary>By region; a story's region is its code.</summary>
    public static Dictionary<string, AssetManifest> RemoteAssetManifests { get; } = [];

    /// <summary>Begins anew, with what came with the program.</summary>
    internal static void UsePackaged(AssetManifest manifest, BasePack basePack)
    {
        Reset();
        LocalAssetManifest = manifest;
        pack = basePack;
        AddAssets(manifest);
        foreach (var bundle in manifest.Bundles)
            bundles[bundle.path] = bundle;
    }

    /// <summary>Makes the assets of a region known. They load once their bundles are here.</summary>
    public static void AddAssets(AssetManifest manifest)
    {
        var hasChanged = false;
        foreach (var asset in manifest.Assets)
        {
            hasChanged |= assets.GetValueOrDefault(asset.path) != asset;
            assets[asset.path] = asset;
        }
        if (hasChanged)
            ForgetAssets();
    }

    /// <summary>The bundle is on the disk. It replaces an older one of the same path.</summary>
    public static void AddDownloaded(BundleInfo bundle)
    {
        bundles[bundle.path] = bundle;
        ForgetAssets();
    }

    /// <summary>Whether the bundle, in exactly this state, came with the program. Then nobody needs to fetch it.</summary>
    public static bool UsePacked(BundleInfo bundle)
    {
        if (pack?.Contains(bundle.md5) != true)
            return false;
        if (GetBundleInfo(bundle.path)?.md5 != bundle.md5)
            AddDownloaded(bundle);
        return true;
    }

    /// <summary>Of all assets of a kind that can be loaded now.</summary>
    public static IEnumerable<string> PathsOf(AssetKind kind) =>
        assets.Values.Where(asset => LoadBundle(asset.bundle)?.Contains(kind, NameOf(asset.path)) == true).Select(static asset => asset.path);

    /// <summary>Null for a bundle that isn't here.</summary>
    public static BundleInfo? GetBundleInfo(string relativePath) => bundles.GetValueOrDefault(relativePath);

    public static AssetInfo? GetAssetInfo(string relativePath) => assets.GetValueOrDefault(relativePath);

    /// <summary>From the story's own manifest, which has to be known.</summary>
    public static AssetInfo? GetInStoryAssetInfo(string code, string relativePath) => RemoteAssetManifests[code].GetAssetInfo(relativePath);

    /// <summary>From the story's own manifest, which has to be known.</summary>
    public static BundleInfo? GetInStoryBundleInfo(string code, string relativePath) => RemoteAssetManifests[code].GetBundleInfo(relativePath);

    public static T? LoadAsset<T>(string relativePath) where T : EngineObject => (T?)LoadAsset(typeof(T), relativePath);

    /// <summary>Null for what isn't here.</summary>
    public static EngineObject? LoadAsset(Type type, string relativePath)
    {
        if (kept.TryGetValue((type, relativePath), out var known) && known.Alive())
            return known;
        if (dormant.Remove((type, relativePath), out var earlier) && earlier.TryGetTarget(out known) && known.Alive())
            return kept[(type, relativePath)] = known;
        // A host may have more than this device.
        if (!assets.TryGetValue(relativePath, out var asset) || GetBundleInfo(asset.bundle) is null)
            return null;
        ResourcesCache.BundleCache.ClearCache();
        if (LoadBundle(asset.bundle)?.Load(type, NameOf(relativePath)) is not { } found)
            return null;
        if (found is not (Sprite or SpriteWrapper or Texture))
            kept[(type, relativePath)] = found;
        return found;
    }

    /// <summary>With all bundles that it needs. Null with a log line when it isn't here.</summary>
    public static Bundle? LoadBundle(string relativePath) => LoadBundle(relativePath, GetBundleInfo, nameof(AssetBundleLoader));

    /// <param name="find">The list that the bundle and those that it needs are in.</param>
    /// <param name="speaker">Who speaks in the log.</param>
    internal static Bundle? LoadBundle(string relativePath, Func<string, BundleInfo?> find, string speaker)
    {
        // Two bundles that need each other are both open in the end.
        if (!opening.Add(relativePath))
            return null;
        try
        {
            if (find(relativePath) is not { } info)
            {
                LogUtil.Error($"[{speaker}] LoadBundle null bundle info: {relativePath}");
                return null;
            }
            if (ResourcesCache.BundleCache.Get(relativePath) is { } cached)
            {
                if (cached.md5 == info.md5)
                    return cached.bundle;
                // A newer bundle has been downloaded.
                ResourcesCache.BundleCache.Remove(relativePath);
            }
            foreach (var needed in info.deps)
                LoadBundle(needed, find, speaker);
            if (Open(info, speaker) is not { } bundle)
                return null;
            ResourcesCache.BundleCache.Add(relativePath, new AssetBundleCacheItem(bundle, info.md5, Upstairs.Game.Scene));
            return bundle;
        }
        finally
        {
            opening.Remove(relativePath);
        }
    }

    /// <summary>After files were deleted: forgets the bundles that lay in them.</summary>
    internal static void ForgetMissing()
    {
        foreach (var bundle in bundles.Values.Where(static bundle => !PersistentFileUtil.Exists(bundle.RelativePath)).ToList())
        {
            // An open bundle may read from the file that is gone, also when the pack has the same bundle.
            ResourcesCache.BundleCache.Remove(bundle.path);
            if (pack?.Contains(bundle.md5) != true)
                bundles.Remove(bundle.path);
        }
        // What a download had replaced is still in the pack.
        foreach (var bundle in LocalAssetManifest?.Bundles ?? [])
            bundles.TryAdd(bundle.path, bundle);
        ForgetAssets();
    }

    /// <summary>The scene changes: views hold their pictures, and nobody needs them all for ever.</summary>
    internal static void LetGo()
    {
        foreach (var (key, asset) in kept)
            dormant[key] = new WeakReference<EngineObject>(asset);
        kept.Clear();
    }

    /// <summary>Whoever asks again gets what the bundles have now.</summary>
    internal static void ForgetAssets()
    {
        kept.Clear();
        dormant.Clear();
        ResourcesCache.ForgetAssets();
    }

    internal static void Reset()
    {
        assets.Clear();
        bundles.Clear();
        ForgetAssets();
        RemoteAssetManifests.Clear();
        ResourcesCache.BundleCache.ClearAll();
        (ManifestInfo, LocalAssetManifest, pack) = (null, null, null);
        (UpdateId, AssetManifestId, VersionFlag2) = (-1, -1, 0);
    }

    private static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    private static Bundle? Open(BundleInfo info, string speaker)
    {
        if (PersistentFileUtil.Exists(info.RelativePath) && Bundle.Load(PersistentFileUtil.GetFullPath(info.RelativePath), info.crc, info.offset) is { } stored)
            return stored;
        if (pack?.Contains(info.md5) == true)
            return pack.Open(info.md5);
        LogUtil.Error($"[{speaker}] LoadBundle BundleNotExist: {info.path}");
        return null;
    }
}
