/*
 * XORs what the inner stream delivers with one key byte, a block at a time. Read refills the block
 * only once it is used up, turns it there and hands out slices, so the inner stream runs ahead of
 * what callers have got.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Fablet.Engine;

/// <summary>Reads forward through bytes that were all scrambled with the same one.</summary>
internal sealed class ScrambledStream(Stream inner, byte key) : Stream
{
    private const int BlockLength = 4096;
    private readonly byte[] block = new byte[BlockLength];
    /// <summary>
    /// Bytes from start up to end are turned but not yet handed out.
    /// </summary>
    private int start, end;

    public override bool CanRead => true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => throw new NotSupportedException();

    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

    /// <summary>The same operation in both directions.</summary>
    public static void Turn(Span<byte> bytes, byte key)
    {
        if (key == 0)
            return;
        var keys = new Vector<byte>(key);
        var blocks = MemoryMarshal.Cast<byte, Vector<byte>>(bytes);
        foreach (ref var block in blocks)
            block ^= keys;
        // What fills no whole vector: with vectors of 16 bytes, 35 bytes make two blocks and leave
        // 3 for here.
        foreach (ref var rest in bytes[(blocks.Length * Vector<byte>.Count)..])
            rest ^= key;
    }

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        // When the inner stream gives 0 bytes, both become 0, and so does the count returned: the
        // end.
        if (start == end)
        {
            (start, end) = (0, inner.Read(block));
            Turn(block.AsSpan(0, end), key);
        }
        // With 10 bytes left, a request for 100 gets 10; the next call refills.
        var count = Math.Min(buffer.Length, end - start);
        block.AsSpan(start, count).CopyTo(buffer);
        start += count;
        return count;
    }

    public override void Flush() { }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();
}
