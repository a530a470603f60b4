using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Darkens a camera's picture softly around whatever the next camera puts before it, as where little light gets in between.</summary>
public sealed class OcclusionEffect : CameraEffect
{
    /// <summary>Of the picture's width and height. Soft as it is, nobody sees the difference.</summary>
    private const int Reduction = 4;

    /// <summary>How far a shade of thickness 1 reaches, in pixels of the reference screen.</summary>
    private const float Reach = 16;

    private RenderTexture? things, shade;
    private Color color = Color.Black;
    private float intensity, thickness = 1;
    private bool ambientOnly;

    public Color Color
    {
        get => color;
        set => Redraw.Change(ref color, value);
    }

    /// <summary>0: no shade, 1: half dark at the edges of things, beyond that darker still.</summary>
    public float Intensity
    {
        get => intensity;
        set => Redraw.Change(ref intensity, value);
    }

    /// <summary>How thick things seem: the thicker, the wider their shade.</summary>
    public float Thickness
    {
        get => thickness;
        set => Redraw.Change(ref thickness, value);
    }

    /// <summary>What a light shines on stays bright; only the rest gets darker.</summary>
    public bool AmbientOnly
    {
        get => ambientOnly;
        set => Redraw.Change(ref ambientOnly, value);
    }

    public override bool IsActive => base.IsActive && intensity > 0 && thickness > 0 && color.A > 0;

    internal override void Run(SKSurface surface, SKRectI area, Camera camera)
    {
        if (camera.Above() is not { } above)
            return;
        things = RenderTexture.Fit(things, area.Width / Reduction, area.Height / Reduction);
        shade = RenderTexture.Fit(shade, things.Width, things.Height);
        above.DrawThings(things);

        using var paint = new SKPaint { BlendMode = SKBlendMode.Src };
        using var prepared = Prepare(paint, things.Image, new SKRectI(0, 0, things.Width, things.Height));
        shade.BeginDrawing().Canvas.DrawImage(things.Image, 0, 0, SKSamplingOptions.Default, paint);
        // Through somebody who is only fading in, the picture shows as bright as ever.
        using var inside = CreateInside();
        using var cut = new SKPaint { BlendMode = SKBlendMode.DstOut, ImageFilter = inside };
        shade.BeginDrawing().Canvas.DrawImage(things.Image, 0, 0, SKSamplingOptions.Default, cut);
        using var over = new SKPaint { BlendMode = ambientOnly ? SKBlendMode.SoftLight : SKBlendMode.SrcOver };
        surface.Canvas.DrawImage(shade.Image, area, new SKSamplingOptions(SKFilterMode.Linear), over);
    }

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        var spread = Reach * thickness * area.Height / BlurEffect.ReferenceHeight;
        using var blur = SKImageFilter.CreateBlur(spread, spread, SKShaderTileMode.Clamp);
        using var dye = SKColorFilter.CreateColorMatrix(
        [
            0, 0, 0, 0, color.R,
            0, 0, 0, 0, color.G,
            0, 0, 0, 0, color.B,
            0, 0, 0, intensity * color.A, 0,
        ]);
        return paint.ImageFilter = SKImageFilter.CreateColorFilter(dye, blur);
    }

    /// <summary>All of a thing but its edges, however faint it is.</summary>
    private static SKImageFilter CreateInside()
    {
        using var solid = SKColorFilter.CreateColorMatrix([1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 16, 0]);
        using var smaller = SKImageFilter.CreateErode(2, 2);
        return SKImageFilter.CreateColorFilter(solid, smaller);
    }
}
