namespace Quorvel.CoreUtil;

/// <summary>
/// One-byte scrambling: the same operation in both directions. Content bundles lie scrambled on the host, so this hides them from a
/// casual look and protects nothing.
/// </summary>
public static class SimpleEncryptUtil
{
    /// <summary>The byte of the content bundles: the builder writes with it, the downloads and the base pack are read with it.</summary>
    public const byte DefaultKey = 0x5A;

    /// <param name="inSitu">Changes the array itself and answers it; else a new one.</param>
    /// <returns>Null for a null or empty array.</returns>
    public static byte[]? Encrypt(byte[]? src, byte key = DefaultKey, bool inSitu = false)
    {
        if (src is null or { Length: 0 })
            return null;
        var target = inSitu ? src : (byte[])src.Clone();
        Xor(target, key);
        return target;
    }

    /// <returns>The whole array when changed in place, else only the range; null when there is nothing to do.</returns>
    public static byte[]? Encrypt(byte[]? src, int offset, int count, byte key = DefaultKey, bool inSitu = false)
    {
        if (src is null or { Length: 0 } || count == 0)
            return null;
        if (offset < 0 || count < 0 || offset > src.Length - count)
            throw new ArgumentOutOfRangeException(nameof(count));
        var range = inSitu ? src.AsSpan(offset, count) : src.AsSpan(offset, count).ToArray();
        Xor(range, key);
        return inSitu ? src : range.ToArray();
    }

    public static byte[]? Decrypt(byte[]? src, byte key = DefaultKey, bool inSitu = false) => Encrypt(src, key, inSitu);

    public static byte[]? Decrypt(byte[]? src, int offset, int count, byte key = DefaultKey, bool inSitu = false) =>
        Encrypt(src, offset, count, key, inSitu);

    /// <summary>In place, for buffers on their way.</summary>
    public static void Xor(Span<byte> data, byte key = DefaultKey)
    {
        var wide = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, ulong>(data);
        var wideKey = key * 0x0101010101010101UL;
        for (var i = 0; i < wide.Length; i++)
            wide[i] ^= wideKey;
        for (var i = wide.Length * 8; i < data.Length; i++)
            data[i] ^= key;
    }
}
