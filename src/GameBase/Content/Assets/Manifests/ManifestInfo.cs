using System.Text.Json;

namespace Quorvel.Assets;

/// <summary>Every region that the content host has, with its present build.</summary>
public sealed class ManifestInfo
{
    public const string Base = "Base", Card = "Card", Peripheral = "Peripheral", Audio = "Aurivox";

    private ManifestInfo(IReadOnlyList<AssetRegionInfo> regions, bool isGrowing) => (this.regions, this.isGrowing) = (regions, isGrowing);

    public IReadOnlyList<AssetRegionInfo> regions { get; }

    /// <summary>The host is still making more.</summary>
    public bool isGrowing { get; }

    /// <exception cref="InvalidDataException">The text is no list of regions, or names files outside of the folder for manifests.</exception>
    public static ManifestInfo Read(ReadOnlyMemory<byte> json)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            var info = new ManifestInfo(document.RootElement.TryGetProperty("regions", out var list) && list.ValueKind == JsonValueKind.Array
                ? [.. list.EnumerateArray().Select(static region => new AssetRegionInfo(region.GetProperty("name").GetString()!, region.GetProperty("build").GetInt64()))]
                : [], document.RootElement.TryGetProperty("isGrowing", out var growing) && growing.ValueKind == JsonValueKind.True);
            return info.regions.FirstOrDefault(static region => !PersistentFileUtil.IsInside(AssetRegionInfo.Folder, region.CachedManifest)) is { } stray
                ? throw new InvalidDataException($"The manifest of \"{stray.name}\" lies outside of the folder for manifests.")
                : info;
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException or KeyNotFoundException or FormatException)
        {
            throw new InvalidDataException($"This is no list of content regions: {fault.Message}", fault);
        }
    }

    /// <summary>Null for a region that isn't published.</summary>
    public AssetRegionInfo? FindRegion(string? region) => string.IsNullOrEmpty(region) ? null : regions.FirstOrDefault(known => known.name == region);
}

/// <param name="name">"Base", "Card", "Peripheral", "Aurivox" (sounds) or a story's code.</param>
/// <param name="build">Names the manifest's file: new content, new number.</param>
public sealed record AssetRegionInfo(string name, long build)
{
    public const string Folder = "AssetManifests";

    /// <summary>The region's manifest in the persistent folder, as the host served it.</summary>
    public string CachedManifest => name == ManifestInfo.Audio
        ? $"{Folder}/{name}/{Aurivox.AurivoxHelper.GetAurivoxPlatform()}/AssetManifest.{build}.json.gz"
        : $"{Folder}/{name}/AssetManifest.{build}.json.gz";

    /// <summary>The same file on the host that is in use now.</summary>
    public string ManifestUrl => name == ManifestInfo.Audio
        ? $"{AssetDownloader.AudioUrl}/{Aurivox.AurivoxHelper.GetAurivoxPlatform()}/AurivoxAssetManifest.{build}.json.gz"
        : $"{AssetDownloader.ResUrl}/{name}/AssetManifest.{build}.json.gz";
}
