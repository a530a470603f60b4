namespace Quorvel.Assets;

/// <summary>Content of a later download: the start doesn't wait for it.</summary>
public static class WCBundleDownload
{
    private static readonly string[] AssetPathPrefixFolders = ["UI/Basic/Prefab/WC/", "Config/WC/"];

    public static bool ShouldDeferInitialDownload(string? assetPath) => !string.IsNullOrEmpty(assetPath)
        && (assetPath == ResourcesRoute.UIAtlas("WC") || AssetPathPrefixFolders.Any(folder => assetPath.StartsWith(folder, StringComparison.Ordinal)));
}
