using Quorvel;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UI;

/// <summary>
/// Loads assets by logical path ("UI/Basic/PopWindow/UIPopCommonTip"). At once, on the main thread; null with one log line when missing.
/// </summary>
public static class ResourcesAsset
{
    static ResourcesAsset() => SimpleSingletons.Add(Reset);

    /// <summary>Where assets come from. Answers null for what it does not have.</summary>
    internal static Func<Type, string, EngineObject?>? Source { get; set; }

    /// <summary>From now on the game finds the content of a folder, and views find theirs. False, with a log line, when there is none.</summary>
    /// <param name="folder">Null: what came with the program.</param>
    public static bool UsePackaged(string? folder = null)
    {
        folder ??= Storage.PackagedFolder;
        return Use(folder, () =>
        {
            var manifest = AssetManifest.Read(File.ReadAllBytes(Path.Combine(folder, BasePack.ManifestPath)));
            AssetBundleLoader.UsePackaged(manifest, BasePack.Read(Path.Combine(folder, BasePack.PackPath)));
        });
    }

    /// <summary>For tools and tests: all that a content host has, every story included, without any download.</summary>
    /// <param name="folder">What the host serves.</param>
    public static bool UseServed(string folder) => Use(folder, () =>
    {
        var regions = Path.Combine(folder, "channels/gp/res");
        var listing = ManifestInfo.Read(File.ReadAllBytes(Path.Combine(folder, "channels/gp/config/release/manifest.1.json")));
        var manifests = listing.regions.Where(static region => region.name != ManifestInfo.Audio)
            .Select(region => File.ReadAllBytes(Path.Combine(regions, region.name, $"AssetManifest.{region.build}.json.gz")))
            .Select(static packed => AssetManifest.Read(ZipUtil.GZipDecompress(packed))).ToList();
        AssetBundleLoader.UsePackaged(manifests[0], BasePack.OfHost(regions, manifests.SelectMany(static manifest => manifest.Bundles)));
        foreach (var manifest in manifests)
        {
            AssetBundleLoader.AddAssets(manifest);
            foreach (var bundle in manifest.Bundles)
                AssetBundleLoader.UsePacked(bundle);
        }
    });

    private static bool Use(string folder, Action read)
    {
        try
        {
            read();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            LogUtil.Error($"[ResourcesAsset] The content in {folder} can't be read: {fault.Message}");
            return false;
        }
        ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        ComponentTypes.Add(Upstairs.Game.GetType().Assembly);
        Source = AssetBundleLoader.LoadAsset;
        AssetSource.Find = AssetBundleLoader.LoadAsset;
        AssetSource.SetText = UITextLocalization.Author;
        SpriteAtlasProxy.RegisterProxy();
        InlinePicture.Find = TextPictures.Find;
        TextInput.TellCut = static () => UITipCache.Instance.AddTipsDict("PASTE_TOO_LONG");
        return true;
    }

    /// <summary>A component class answers the component on the template's root.</summary>
    public static T? Load<T>(string path) where T : EngineObject
    {
        if (Find<T>(path) is { } asset)
            return asset;
        var message = $"[ResourcesAsset] Load<{typeof(T).Name}> is null : {path}";
        LogUtil.Error(message);
        Upstairs.Game.ReportFault(message, "no stack,resources may missing");
        return null;
    }

    /// <summary>Whatever stands there, of any kind.</summary>
    public static EngineObject? Load(string path)
    {
        var asset = Find<EngineObject>(path);
        if (asset is null)
            Upstairs.Game.NoteForFaults($"[ResourcesAsset] Load is null : {path}");
        return asset;
    }

    /// <summary>For assets that may well be missing.</summary>
    public static bool TryLoad<T>(string path, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? asset) where T : EngineObject
    {
        asset = Find<T>(path);
        if (asset is null)
            LogUtil.Warning($"[ResourcesAsset] Load<{typeof(T).Name}> is null : {path}");
        return asset is not null;
    }

    /// <summary>Without a word in the log when it isn't there.</summary>
    public static bool Has<T>(string path) where T : EngineObject => Find<T>(path) is not null;

    internal static void Reset()
    {
        Source = null;
        AssetBundleLoader.Reset();
        ResourcesCache.Reset();
    }

    internal static T? Find<T>(string path) where T : EngineObject
    {
        var isComponent = typeof(T).IsAssignableTo(typeof(Component));
        var found = Source?.Invoke(isComponent ? typeof(SceneObject) : typeof(T), path);
        return isComponent ? (found as SceneObject)?.Get<T>() : found as T;
    }
}

/// <summary>Makes live objects of templates.</summary>
public static class ResourcesAssetHelper
{
    /// <summary>Null when the template is missing.</summary>
    public static SceneObject? LoadGameObject(string path, SceneObject? parent = null) => ResourcesAsset.Load<SceneObject>(path)?.Instantiate(parent);

    /// <summary>For views that are made often: the template stays in the cache.</summary>
    public static SceneObject? LoadCacheObject(string path, SceneObject? parent = null) => ResourcesWrapper.LoadUIView(path)?.Instantiate(parent);

    public static T? LoadComponent<T>(string path, SceneObject? parent = null) where T : class => LoadGameObject(path, parent)?.Get<T>();
}
