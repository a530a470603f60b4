using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A sprite as bundles keep it: its measures, then the compressed picture.</summary>
/// <param name="Size">Authored; the picture itself may have more or fewer pixels.</param>
/// <param name="Border">Nine-slice borders in authored pixels: left, top, right, bottom.</param>
public readonly record struct StoredPicture(int Width, int Height, Vector2 Size, Vector2 Pivot, Vector4 Border, ReadOnlyMemory<byte> Encoded)
{
    private const int HeaderLength = 2 * sizeof(int) + 8 * sizeof(float);

    public byte[] ToBytes()
    {
        using var stream = new MemoryStream(HeaderLength + Encoded.Length);
        using var writer = new BinaryWriter(stream);
        writer.Write(Width);
        writer.Write(Height);
        foreach (var number in (ReadOnlySpan<float>)[Size.X, Size.Y, Pivot.X, Pivot.Y, Border.X, Border.Y, Border.Z, Border.W])
            writer.Write(number);
        writer.Write(Encoded.Span);
        return stream.ToArray();
    }

    /// <exception cref="EndOfStreamException">Too short for a picture.</exception>
    public static StoredPicture Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var (width, height) = (reader.ReadInt32(), reader.ReadInt32());
        return new StoredPicture(width, height, ReadPair(), ReadPair(), new Vector4(ReadPair(), reader.ReadSingle(), reader.ReadSingle()), bytes.AsMemory(HeaderLength));

        Vector2 ReadPair() => new(reader.ReadSingle(), reader.ReadSingle());
    }

    public Sprite ToSprite(string name) =>
        new(new LoadingTexture(Encoded, Width, Height) { Name = name }, new SKRectI(0, 0, Width, Height)) { Name = name, Size = Size, Pivot = Pivot, Border = Border };
}
