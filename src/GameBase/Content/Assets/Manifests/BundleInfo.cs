using System.Text.Json;

namespace Quorvel.Assets;

/// <summary>A file of assets: as a device keeps it, and ("e") scrambled, as the content host serves it.</summary>
/// <param name="path">The bundle's name; with slashes it lies in folders.</param>
/// <param name="region">The folder on the content host.</param>
/// <param name="offset">Where the assets begin in the stored file.</param>
/// <param name="crc">Of the assets; 0 is not compared.</param>
/// <param name="deps">Paths of the bundles that this one's assets need.</param>
public sealed record BundleInfo(string path, string region, string md5, string eMD5, long size, long eSize, int offset, uint crc, IReadOnlyList<string> deps)
{
    public const string Folder = "ResourcesAsset";

    /// <summary>In the persistent folder. Other content has another name.</summary>
    public string RelativePath => $"{Folder}/{path}_{md5}";

    /// <summary>Among the files that came with the program.</summary>
    public string StreamingAssetsRelativePath => $"{Folder}/{md5}";

    /// <exception cref="InvalidDataException">The file would lie outside of the content folder.</exception>
    internal static BundleInfo Read(JsonElement entry)
    {
        var bundle = new BundleInfo(Text("path"), Text("region"), Text("md5"), Text("eMD5"), entry.GetProperty("size").GetInt64(), entry.GetProperty("eSize").GetInt64(),
            entry.TryGetProperty("offset", out var offset) ? offset.GetInt32() : 0, entry.TryGetProperty("crc", out var crc) ? crc.GetUInt32() : 0,
            entry.TryGetProperty("deps", out var deps) && deps.ValueKind == JsonValueKind.Array
                ? [.. deps.EnumerateArray().Select(static path => path.GetString()!)] : []);
        if (!PersistentFileUtil.IsInside(Folder, bundle.RelativePath))
            throw new InvalidDataException($"The bundle \"{bundle.path}\" lies outside of the content folder.");
        return bundle;

        string Text(string name) => entry.GetProperty(name).GetString() ?? "";
    }
}
