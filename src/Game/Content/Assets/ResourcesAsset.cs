using Quorvel;
using Quorvel.UI;

/// <summary>
/// Loads assets by logical path ("UI/Basic/PopWindow/UIPopCommonTip"). At once, on the main thread; null with one log line when missing.
/// </summary>
public static class ResourcesAsset
{
    private static readonly HashSet<string> Missing = [];

    /// <summary>Where assets come from. Answers null for what it does not have.</summary>
    internal static Func<Type, string, EngineObject?>? Source { get; set; }

    /// <summary>From now on the game finds the content of a folder, and views find theirs. False, with a log line, when there is none.</summary>
    /// <param name="folder">Null: what came with the program.</param>
    public static bool UsePackaged(string? folder = null)
    {
        if (PackagedAssets.Open(folder ?? Storage.PackagedFolder) is not { } packaged)
            return false;
        ComponentTypes.Add(typeof(ResourcesAsset).Assembly);
        Source = packaged.Find;
        AssetSource.Find = packaged.Find;
        AssetSource.SetText = UITextLocalization.Author;
        return true;
    }

    /// <summary>A component class answers the component on the template's root.</summary>
    public static T? Load<T>(string path) where T : EngineObject
    {
        var isComponent = typeof(T).IsAssignableTo(typeof(Component));
        var found = Source?.Invoke(isComponent ? typeof(SceneObject) : typeof(T), path);
        var asset = isComponent ? (found as SceneObject)?.Get<T>() : found as T;
        if (asset is null && Missing.Add($"{typeof(T).Name} {path}"))
            LogUtil.Error($"[ResourcesAsset] There is no {typeof(T).Name} \"{path}\".");
        return asset;
    }

    /// <summary>Without a word in the log when it isn't there.</summary>
    public static bool Has<T>(string path) where T : EngineObject => Source?.Invoke(typeof(T), path) is not null;

    internal static void Reset()
    {
        Source = null;
        Missing.Clear();
    }
}

/// <summary>Makes live objects of templates.</summary>
public static class ResourcesAssetHelper
{
    /// <summary>Null when the template is missing.</summary>
    public static SceneObject? Instantiate(string path, SceneObject? parent = null) => ResourcesAsset.Load<SceneObject>(path)?.Instantiate(parent);
}
