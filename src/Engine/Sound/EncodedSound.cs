namespace Fablet.Engine;

/// <summary>Ogg Vorbis, held in memory or left in its file until it plays.</summary>
public sealed class EncodedSound
{
    private readonly byte[]? bytes;
    private readonly string path = "";
    private readonly long start;

    public EncodedSound(byte[] bytes)
    {
        this.bytes = bytes;
        Length = bytes.Length;
    }

    /// <param name="start">Where in the file it begins.</param>
    public EncodedSound(string path, long start, int length)
    {
        this.path = path;
        this.start = start;
        Length = length;
    }

    public int Length { get; }

    public static implicit operator EncodedSound(byte[] bytes) => new(bytes);

    /// <exception cref="IOException">The file is gone or can't be read.</exception>
    /// <exception cref="UnauthorizedAccessException">The file may not be read.</exception>
    public Stream Open() => bytes is null ? new FilePart(path, start, Length) : new MemoryStream(bytes, writable: false);
}
