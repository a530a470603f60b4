using System.Buffers.Binary;
using System.IO.Compression;

namespace Fablet.LocalServer;

/// <summary>Calls and replies travel packed.</summary>
internal static class PackedCall
{
    /// <summary>What the sender says it unpacks to, in bytes. That costs nothing to know, and <see cref="Unpack"/> takes no more.</summary>
    public static uint SizeOf(ReadOnlySpan<byte> packed) => packed.Length < sizeof(uint) ? 0 : BinaryPrimitives.ReadUInt32LittleEndian(packed[^sizeof(uint)..]);

    /// <exception cref="InvalidDataException">The bytes aren't packed, or tell another size than they have.</exception>
    public static byte[] Unpack(ArraySegment<byte> packed)
    {
        using var source = new GZipStream(new MemoryStream(packed.Array!, packed.Offset, packed.Count), CompressionMode.Decompress);
        var unpacked = GC.AllocateUninitializedArray<byte>((int)SizeOf(packed));
        return source.ReadAtLeast(unpacked, unpacked.Length, throwOnEndOfStream: false) == unpacked.Length && source.ReadByte() < 0
            ? unpacked : throw new InvalidDataException("The call has another size than it says.");
    }

    public static byte[] Pack(byte[] reply)
    {
        var packed = new MemoryStream();
        using (var target = new GZipStream(packed, CompressionLevel.Fastest))
            target.Write(reply);
        return packed.ToArray();
    }
}
