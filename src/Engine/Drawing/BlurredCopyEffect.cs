using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Leaves the picture as it is, and keeps a blurred copy of every frame in a texture, which may be smaller.</summary>
public sealed class BlurredCopyEffect(RenderTexture copy) : BlurEffect
{
    // Blurring costs by the point, so the picture gets as small as the copy first.
    private readonly RenderTexture reduced = new(copy.Width, copy.Height);

    internal override bool LeavesPicture => true;

    internal override void Run(SKSurface surface, SKRectI area, Camera camera)
    {
        var whole = new SKRect(0, 0, copy.Width, copy.Height);
        using var pixels = surface.PeekPixels();
        // In memory it can be read where it lies.
        using var picture = pixels is null ? surface.Snapshot() : SKImage.FromPixels(pixels);
        using var paint = new SKPaint { BlendMode = SKBlendMode.Src };
        reduced.BeginDrawing().Canvas.DrawImage(picture, area, whole, new SKSamplingOptions(SKFilterMode.Linear), paint);
        using var filter = Prepare(paint, reduced.Image, new SKRectI(0, 0, copy.Width, copy.Height));
        copy.BeginDrawing().Canvas.DrawImage(reduced.Image, 0, 0, SKSamplingOptions.Default, paint);
    }
}
