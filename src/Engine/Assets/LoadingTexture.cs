using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Decodes on another thread from the moment it is made, so that the pictures of a scene load side by side; whoever draws it first waits for the rest.</summary>
internal sealed class LoadingTexture : Texture
{
    private readonly Task<SKImage> decoding;
    private readonly long memory;
    private SKImage? picture;

    public LoadingTexture(ReadOnlyMemory<byte> encoded, int width, int height)
    {
        (Width, Height) = (width, height);
        // The collector can't see the pixels: it must know what letting go of this one is worth.
        memory = Math.Max(1, 4L * width * height);
        GC.AddMemoryPressure(memory);
        decoding = Task.Run(() => Decode(encoded));
    }

    ~LoadingTexture() => GC.RemoveMemoryPressure(memory);

    public override SKImage Image => picture ??= Finish();

    public override int Width { get; }

    public override int Height { get; }

    private SKImage Finish()
    {
        // The frame can't be drawn without it.
        var decoded = decoding.GetAwaiter().GetResult();
        if (decoded.Width != Width || decoded.Height != Height)
            Log.Warning($"[Texture] \"{Name}\" can't be read as a picture of {Width} × {Height}.", this);
        return decoded;
    }

    private static SKImage Decode(ReadOnlyMemory<byte> encoded)
    {
        using var data = SKData.CreateCopy(encoded.Span);
        using var lazy = SKImage.FromEncodedData(data);
        if (lazy?.ToRasterImage(ensurePixelData: true) is { } decoded)
            return decoded;
        using var empty = new SKBitmap(1, 1);
        return SKImage.FromBitmap(empty);
    }
}
