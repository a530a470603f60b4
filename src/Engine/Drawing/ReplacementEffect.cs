/*
 * Puts a shader of the replacement texture, stretched over the target area, into the paint; the
 * given picture goes unused.
 */
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Shows another picture in place of the camera's own, as large.</summary>
public sealed class ReplacementEffect(Texture replacement) : CameraEffect
{
    public override bool IsActive => base.IsActive && replacement.Alive();

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        // Scale before shift: 100 pixels over an area 200 wide at left 50 end at 100 × 2 + 50 =
        // 250.
        var place = SKMatrix.CreateScale((float)area.Width / replacement.Width, (float)area.Height / replacement.Height)
            .PostConcat(SKMatrix.CreateTranslation(area.Left, area.Top));
        // Handed back too, so the caller can dispose it.
        return paint.Shader = replacement.Image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), place);
    }
}
