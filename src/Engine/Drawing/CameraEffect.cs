using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Changes the finished picture of a camera. While it is not active it costs nothing.</summary>
public abstract class CameraEffect
{
    private bool isOn = true;

    /// <summary>Its own switch.</summary>
    public bool IsOn
    {
        get => isOn;
        set => Redraw.Change(ref isOn, value);
    }

    /// <summary>Off, or so weak that nobody would see it: then it is left out.</summary>
    public virtual bool IsActive => isOn;

    /// <summary>It only looks at the picture: what changes on top of its camera leaves it nothing to do.</summary>
    internal virtual bool LeavesPicture => false;

    /// <summary>Can wait while a page hides its camera's picture: what others show of the effect is there already.</summary>
    internal virtual bool CanWait => true;

    /// <param name="area">Where the camera's picture stands on the surface.</param>
    internal virtual void Run(SKSurface surface, SKRectI area, Camera camera)
    {
        using var picture = surface.Snapshot(area);
        using var paint = new SKPaint { BlendMode = SKBlendMode.Src };
        using var prepared = Prepare(paint, picture, area);
        if (paint.Shader is not null)
            surface.Canvas.DrawRect(area, paint);
        else
            surface.Canvas.DrawImage(picture, area.Left, area.Top, SKSamplingOptions.Default, paint);
    }

    /// <summary>Sets the paint up so that the picture, drawn with it at its place, is the changed one. Answers what to dispose afterwards.</summary>
    internal abstract IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area);
}

/// <summary>Runs a shader over the picture.</summary>
public class ShaderEffect(Material material) : CameraEffect
{
    public Material Material { get; } = material;

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        using var source = picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        return paint.Shader = Material.Shader!.Over(source, new Vector2(area.Width, area.Height), Material, SKMatrix.CreateTranslation(area.Left, area.Top));
    }
}

/// <summary>Takes the colours out of the picture, wholly or in part. Without a graphics card a shader would take too long.</summary>
public sealed class GrayEffect : CameraEffect
{
    private float intensity;
    private Color hue = Color.White;

    /// <summary>0…1.</summary>
    public float Intensity
    {
        get => intensity;
        set => Redraw.Change(ref intensity, value);
    }

    /// <summary>What white becomes.</summary>
    public Color Hue
    {
        get => hue;
        set => Redraw.Change(ref hue, value);
    }

    public override bool IsActive => base.IsActive && intensity > 0;

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        var (keep, red, green, blue) = (1 - intensity, 0.299f * intensity, 0.587f * intensity, 0.114f * intensity);
        return paint.ColorFilter = SKColorFilter.CreateColorMatrix(
        [
            keep + red * hue.R, green * hue.R, blue * hue.R, 0, 0,
            red * hue.G, keep + green * hue.G, blue * hue.G, 0, 0,
            red * hue.B, green * hue.B, keep + blue * hue.B, 0, 0,
            0, 0, 0, 1, 0,
        ]);
    }
}

/// <summary>A colour over everything, as strong as its alpha.</summary>
public sealed class ColorMaskEffect : CameraEffect
{
    private Color color = Color.Clear;

    public Color Color
    {
        get => color;
        set => Redraw.Change(ref color, value);
    }

    public override bool IsActive => base.IsActive && color.A > 0;

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area) =>
        paint.ColorFilter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcATop);
}

public class BlurEffect : CameraEffect
{
    internal const float ReferenceHeight = 1920;

    /// <summary>Pixels: a blur that spreads further shows no more than half the points, twice as far a quarter.</summary>
    private const float FineSpread = 4;

    private RenderTexture? reduced, blurred;
    private float size;
    private int times = 1;

    /// <summary>Radius of one pass in pixels of the reference screen, so that it looks the same in every window.</summary>
    public float Size
    {
        get => size;
        set => Redraw.Change(ref size, value);
    }

    public int Times
    {
        get => times;
        set => Redraw.Change(ref times, value);
    }

    public override bool IsActive => base.IsActive && size > 0 && times > 0;

    internal override void Run(SKSurface surface, SKRectI area, Camera camera)
    {
        var reduction = SpreadOf(area.Height) switch { < FineSpread => 1, < 2 * FineSpread => 2, _ => 4 };
        if (reduction == 1)
        {
            base.Run(surface, area, camera);
            return;
        }
        blurred = RenderTexture.Fit(blurred, area.Width / reduction, area.Height / reduction);
        BlurInto(blurred, surface, area);
        using var paint = new SKPaint { BlendMode = SKBlendMode.Src };
        surface.Canvas.DrawImage(blurred.Image, area, new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        var spread = SpreadOf(area.Height);
        return paint.ImageFilter = SKImageFilter.CreateBlur(spread, spread, SKShaderTileMode.Clamp);
    }

    /// <summary>Blurring costs by the point, so the picture gets as small as the copy first.</summary>
    private protected void BlurInto(RenderTexture copy, SKSurface surface, SKRectI area)
    {
        var whole = new SKRectI(0, 0, copy.Width, copy.Height);
        using var pixels = surface.PeekPixels();
        // A surface in memory can be read where it lies.
        using var picture = pixels is null ? surface.Snapshot() : SKImage.FromPixels(pixels);
        using var paint = new SKPaint { BlendMode = SKBlendMode.Src };
        reduced = RenderTexture.Fit(reduced, copy.Width, copy.Height);
        reduced.BeginDrawing().Canvas.DrawImage(picture, area, whole, new SKSamplingOptions(SKFilterMode.Linear), paint);
        using var filter = Prepare(paint, reduced.Image, whole);
        copy.BeginDrawing().Canvas.DrawImage(reduced.Image, 0, 0, SKSamplingOptions.Default, paint);
    }

    // Repeated blurs add up like this, and one wide pass is much cheaper.
    private float SpreadOf(int height) => size * MathF.Sqrt(times) * height / ReferenceHeight;
}
