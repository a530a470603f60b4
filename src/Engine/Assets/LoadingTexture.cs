using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Decodes on other threads from the moment it is made, so that the pictures of a scene load side by side; whoever draws it first waits for the rest.</summary>
internal sealed class LoadingTexture : Texture
{
    private readonly Task<SKImage> decoding;
    private readonly long memory;
    private SKImage? picture;

    public LoadingTexture(StoredPicture stored)
    {
        (Width, Height) = (stored.Width, stored.Height);
        memory = 4L * Width * Height;
        PictureMemory.Take(memory);
        decoding = Decode(stored);
    }

    ~LoadingTexture() => PictureMemory.Return(memory);

    // The frame can't be drawn without it.
    public override SKImage Image => picture ??= decoding.GetAwaiter().GetResult();

    public override bool IsReady => picture is not null || decoding.IsCompleted;

    public override void PrepareSmall()
    {
        if (Surfaces.Context is null)
            _ = decoding.ContinueWith(static done => MakeSmallerOnes(done.Result), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    public override int Width { get; }

    public override int Height { get; }

    private static async Task<SKImage> Decode(StoredPicture stored)
    {
        var bitmap = new SKBitmap(new SKImageInfo(stored.Width, stored.Height));
        var areDecoded = await Task.WhenAll(stored.Strips.Select((strip, index) => Task.Run(() => Decode(strip, bitmap, index * StoredPicture.StripHeight))))
            .ConfigureAwait(false);
        if (areDecoded.Contains(false))
            Log.Warning("[Texture] A picture is damaged: a part of it stays empty.");
        bitmap.SetImmutable();
        var image = SKImage.FromBitmap(bitmap);
        if (Surfaces.Context is null && stored.Height > 2 * Screen.Height)
            MakeSmallerOnes(image);
        return image;
    }

    /// <summary>The processor paints a picture of more than twice the wanted size from smaller ones. It makes them when first asked, which would hold up a frame.</summary>
    private static void MakeSmallerOnes(SKImage image)
    {
        using var spot = SKSurface.Create(new SKImageInfo(1, 1));
        spot.Canvas.Scale(0.25f);
        spot.Canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest));
    }

    private static bool Decode(ReadOnlyMemory<byte> strip, SKBitmap bitmap, int top)
    {
        using var data = SKData.CreateCopy(strip.Span);
        using var codec = SKCodec.Create(data);
        var height = Math.Min(StoredPicture.StripHeight, bitmap.Height - top);
        return codec is not null && codec.Info.Width == bitmap.Width && codec.Info.Height == height
            && codec.GetPixels(bitmap.Info.WithSize(bitmap.Width, height), bitmap.GetPixels() + top * bitmap.RowBytes, bitmap.RowBytes, SKCodecOptions.Default)
                == SKCodecResult.Success;
    }
}
