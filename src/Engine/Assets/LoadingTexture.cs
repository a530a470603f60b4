using SkiaSharp;

namespace Fablet.Engine;

/// <summary>
/// Decodes on other threads from the moment it is made, so that the pictures of a scene load side by side; whoever draws it first waits for
/// the rest. Its pixels may go while nobody shows it: then the decoding begins anew. Main thread.
/// </summary>
internal sealed class LoadingTexture : Texture
{
    private readonly StoredPicture stored;
    private readonly long memory;
    private Task<SKImage>? decoding;
    private SKImage? picture;
    private bool isShownSmall;

    public LoadingTexture(StoredPicture stored)
    {
        this.stored = stored;
        (Width, Height) = (stored.Width, stored.Height);
        memory = 4L * Width * Height;
        Prepare();
        PictureMemory.Watch(this, memory);
    }

    ~LoadingTexture()
    {
        if (decoding is not null)
            PictureMemory.Return(memory);
    }

    public override SKImage Image
    {
        get
        {
            // The frame can't be drawn without the picture.
            picture ??= Decoding().GetAwaiter().GetResult();
            (LastSeen, IsAwaited) = (PictureMemory.LastWholeFrame, false);
            return picture;
        }
    }

    public override bool IsReady => picture is not null || Decoding().IsCompleted;

    public override int Width { get; }

    public override int Height { get; }

    /// <summary>Or got ready to be seen. In milliseconds.</summary>
    internal long LastSeen { get; private set; }

    /// <summary>It was asked for and hasn't been seen since.</summary>
    internal bool IsAwaited { get; private set; }

    internal bool HasPixels => decoding is { IsCompletedSuccessfully: true };

    public override void Prepare() => Decoding();

    public override void PrepareSmall()
    {
        if (isShownSmall || Surfaces.Context is not null)
            return;
        decoding = WithSmallerOnes(Decoding());
        isShownSmall = true;
    }

    /// <summary>Between two frames, when nobody holds the picture itself.</summary>
    internal void LetPixelsGo()
    {
        decoding!.Result.Dispose();
        (decoding, picture) = (null, null);
        PictureMemory.Return(memory);
    }

    private Task<SKImage> Decoding()
    {
        (LastSeen, IsAwaited) = (PictureMemory.Now, true);
        if (decoding is not null)
            return decoding;
        PictureMemory.Take(memory);
        decoding = Decode(stored);
        return isShownSmall ? decoding = WithSmallerOnes(decoding) : decoding;
    }

    private static async Task<SKImage> WithSmallerOnes(Task<SKImage> decoding)
    {
        var image = await decoding.ConfigureAwait(false);
        await Task.Run(() => MakeSmallerOnes(image)).ConfigureAwait(false);
        return image;
    }

    private static async Task<SKImage> Decode(StoredPicture stored)
    {
        // The image shares its pixels.
        using var bitmap = new SKBitmap(new SKImageInfo(stored.Width, stored.Height));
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

    /// <summary>
    /// Where the processor paints, it paints a picture of more than twice the wanted size from smaller ones. Those are made for the first
    /// painting, which would hold up a frame: so here is a first painting that nobody sees.
    /// </summary>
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
