/*
 * Positions count from the start of the part, and the underlying file's position is the only
 * state: Position translates it, while Read and Seek build on that. Disposing this stream closes
 * the file.
 */
namespace Fablet.Engine;

/// <summary>Reads a part of a file as if nothing stood around it. Others may replace or delete the file meanwhile.</summary>
internal sealed class FilePart(string path, long start, long length) : Stream
{
    /// <summary>
    /// The file is opened on construction, so a missing one throws there and not at the first read.
    /// </summary>
    private readonly FileStream file = new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, 1 << 16) { Position = start };

    public override bool CanRead => true;

    public override bool CanSeek => true;

    public override bool CanWrite => false;

    public override long Length => length;

    public override long Position
    {
        get => file.Position - start;
        set => file.Position = start + value;
    }

    /// <summary>
    /// With a length of 100 and a position of 90, a buffer of 64 gets at most 10 bytes. At or past
    /// the end the clamp gives 0, which readers take as the end.
    /// </summary>
    public override int Read(Span<byte> buffer) => file.Read(buffer[..(int)Math.Clamp(length - Position, 0, buffer.Length)]);

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    /// <summary>
    /// The switch binds before the plus: at length 100, an offset of -10 from the end gives 90.
    /// </summary>
    public override long Seek(long offset, SeekOrigin origin) => Position = offset + origin switch
    {
        SeekOrigin.Begin => 0,
        SeekOrigin.Current => Position,
        _ => length,
    };

    public override void Flush() { }

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            file.Dispose();
        base.Dispose(disposing);
    }
}
