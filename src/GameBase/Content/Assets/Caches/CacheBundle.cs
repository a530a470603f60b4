using Quorvel.Scene;

namespace Quorvel.Assets;

/// <param name="sceneType">Where it was first needed.</param>
public sealed record AssetBundleCacheItem(Bundle bundle, string md5, ESceneType sceneType);

/// <summary>
/// Open bundles. Fonts and shared views stay; those of other scenes go as soon as there are too many, the lobby's only on weak devices.
/// Assets already taken from a bundle outlive it.
/// </summary>
public sealed class CacheBundle(int limit) : Cache<AssetBundleCacheItem>(limit)
{
    private const long Bundle_MinStable_Size = 10240;

    private const string FontFolder = "_$font$";

    private static readonly string[] StableBundles = ["_$fonts", "_$ui"];

    private int _stableBundleCount;

    public static bool IsStableBundle(string key) => IsFontBundle(key);

    /// <summary>Fonts, and the views that all share.</summary>
    public static bool IsFontBundle(string name) => name.StartsWith(FontFolder, StringComparison.Ordinal) || StableBundles.Contains(name);

    /// <summary>Too small to be worth unloading.</summary>
    public static bool IsLitterBundle(string key) => AssetBundleLoader.GetBundleInfo(key) is { size: < Bundle_MinStable_Size };

    public override bool Add(string key, AssetBundleCacheItem value, bool overwrite = true)
    {
        if (!overwrite && Items.ContainsKey(key))
            return false;
        Remove(key);
        Items[key] = new CacheItem(value);
        _stableBundleCount += IsStableBundle(key) ? 1 : 0;
        return true;
    }

    /// <summary>Closes the bundle too.</summary>
    public override bool Remove(string key)
    {
        if (!Items.Remove(key, out var item))
            return false;
        item.Value.bundle.Unload();
        _stableBundleCount -= IsStableBundle(key) ? 1 : 0;
        return true;
    }

    public override void ClearCache()
    {
        if (Count <= Unload_Limit + _stableBundleCount)
            return;
        LogUtil.Information($"Bundle ClearCache Start Count {Count}");
        var scene = Upstairs.Game.Scene;
        var candidates = new List<(string Key, CacheItem Item)>();
        var kept = 0;
        foreach (var (key, item) in Items.Where(static item => !IsStableBundle(item.Key)).ToList())
            if (item.Value.sceneType == ESceneType.Lobby && !SystemConstance.IsLowMachine)
                kept++;
            else if (item.Value.sceneType == scene)
                candidates.Add((key, item));
            else
                Remove(key);
        LogUtil.Information($"{LogTag} Lobby Bundle {kept}");
        if (candidates.Count <= Unload_Limit)
            return;
        LogUtil.Information($"{LogTag} Bundle Unload {Count}");
        var oldest = candidates.OrderBy(static candidate => candidate.Item.AddTime).ThenBy(static candidate => candidate.Item.UseCount);
        foreach (var (key, item) in oldest.Take(Unload_Limit / 2))
            if (!item.IsYoung)
                Remove(key);
        LogUtil.Information($"Bundle ClearCache End Count {Count}");
    }

    public override void ClearAll()
    {
        foreach (var key in Items.Keys.ToList())
            Remove(key);
    }
}
