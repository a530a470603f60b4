using System.IO.Compression;
using System.Text.Json;

namespace Fablet.Content;

/// <summary>What the game reads about bundles and their assets; names and order are the file's.</summary>
internal sealed class Manifest
{
    public List<ManifestBundle> Bundles { get; } = [];

    public List<ManifestAsset> Assets { get; } = [];

    public byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this);

    public static byte[] Compress(byte[] bytes)
    {
        using var compressed = new MemoryStream();
        using (var gzip = new GZipStream(compressed, CompressionLevel.SmallestSize))
            gzip.Write(bytes);
        return compressed.ToArray();
    }

    /// <summary>The number names a region's manifest file: other content, other number; the same content, the same number on every machine.</summary>
    public static long BuildNumber(byte[] json) => (long)(System.IO.Hashing.XxHash64.HashToUInt64(json) >> 20);
}

/// <param name="md5">Of the file as a device keeps it; "e" is for the scrambled one as the host serves it.</param>
/// <param name="deps">Paths of the bundles that must be there too.</param>
internal sealed record ManifestBundle(string path, string region, string md5, string eMD5, long size, long eSize, int offset, uint crc, string[] deps);

/// <param name="bundle">Index into the bundles.</param>
internal sealed record ManifestAsset(string path, int bundle, bool isRef);
