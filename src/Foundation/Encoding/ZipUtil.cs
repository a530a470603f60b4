using System.IO.Compression;

namespace Quorvel.CoreUtil;

public static class ZipUtil
{
    /// <summary>What a reply or manifest may grow to. A few kilobytes can unpack to more than the machine has.</summary>
    public const int MaxUnpackedBytes = 256 << 20;

    public static byte[] GZipCompress(byte[] bytes)
    {
        using var packed = new MemoryStream();
        using (var zip = new GZipStream(packed, CompressionMode.Compress))
            zip.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>Damaged data and data that grow beyond the limit reach the caller as an <see cref="InvalidDataException"/>.</summary>
    public static byte[] GZipDecompress(byte[] bytes, int maxBytes = MaxUnpackedBytes)
    {
        using var zip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        using var unpacked = new MemoryStream();
        var buffer = new byte[81920];
        int read;
        while ((read = zip.Read(buffer)) > 0)
        {
            if (unpacked.Length + read > maxBytes)
                throw new InvalidDataException($"The packed data grow beyond {maxBytes} bytes.");
            unpacked.Write(buffer, 0, read);
        }
        return unpacked.ToArray();
    }
}
