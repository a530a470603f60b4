using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Leaves the picture as it is, and keeps a blurred copy of every frame in a texture, which may be smaller.</summary>
public sealed class BlurredCopyEffect(RenderTexture copy) : BlurEffect
{
    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        using var blurred = new SKPaint { BlendMode = SKBlendMode.Src };
        using var filter = base.Prepare(blurred, picture, area);
        var canvas = copy.BeginDrawing().Canvas;
        canvas.Save();
        canvas.Scale((float)copy.Width / area.Width, (float)copy.Height / area.Height);
        canvas.DrawImage(picture, 0, 0, new SKSamplingOptions(SKFilterMode.Linear), blurred);
        canvas.Restore();
        return blurred;
    }
}
