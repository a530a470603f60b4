using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A sprite as bundles keep it: its measures, then the compressed picture.</summary>
/// <param name="Size">Authored; the picture itself may have more or fewer pixels.</param>
/// <param name="Border">Nine-slice borders in authored pixels: left, top, right, bottom.</param>
/// <param name="Strips">The picture from top to bottom, each strip compressed for itself, so that several cores can decode it.</param>
public readonly record struct StoredPicture(int Width, int Height, Vector2 Size, Vector2 Pivot, Vector4 Border, IReadOnlyList<ReadOnlyMemory<byte>> Strips)
{
    /// <summary>Of all strips but the last.</summary>
    public const int StripHeight = 512;

    private const int LongestSide = 16384;

    public byte[] ToBytes()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Width);
        writer.Write(Height);
        foreach (var number in (ReadOnlySpan<float>)[Size.X, Size.Y, Pivot.X, Pivot.Y, Border.X, Border.Y, Border.Z, Border.W])
            writer.Write(number);
        foreach (var strip in Strips)
        {
            writer.Write(strip.Length);
            writer.Write(strip.Span);
        }
        return stream.ToArray();
    }

    /// <exception cref="EndOfStreamException">Cut off.</exception>
    /// <exception cref="InvalidDataException">It says that it is larger than any picture.</exception>
    public static StoredPicture Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var (width, height) = (reader.ReadInt32(), reader.ReadInt32());
        if (width is < 1 or > LongestSide || height is < 1 or > LongestSide)
            throw new InvalidDataException($"a picture of {width} × {height} pixels can't be drawn");
        var (size, pivot, border) = (ReadPair(), ReadPair(), new Vector4(ReadPair(), reader.ReadSingle(), reader.ReadSingle()));
        var strips = new List<ReadOnlyMemory<byte>>();
        while (reader.BaseStream.Position < bytes.Length)
        {
            var (length, start) = (reader.ReadInt32(), (int)reader.BaseStream.Position);
            if (length < 0 || length > bytes.Length - start)
                throw new EndOfStreamException("the picture is cut off");
            strips.Add(bytes.AsMemory(start, length));
            reader.BaseStream.Position += length;
        }
        return new StoredPicture(width, height, size, pivot, border, strips);

        Vector2 ReadPair() => new(reader.ReadSingle(), reader.ReadSingle());
    }

    public Sprite ToSprite(string name) =>
        new(new LoadingTexture(this) { Name = name }, new PixelArea(0, 0, Width, Height)) { Name = name, Size = Size, Pivot = Pivot, Border = Border };
}
