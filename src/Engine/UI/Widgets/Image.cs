using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

public enum ImageMode
{
    /// <summary>Stretched over the rectangle; sprites with borders keep their corners.</summary>
    Plain,

    /// <summary>Shows <see cref="Image.FillAmount"/> of itself.</summary>
    Filled,

    Tiled,
}

public enum PictureFit
{
    Stretch,

    /// <summary>Whole, in its own shape.</summary>
    Inside,

    /// <summary>Covers the rectangle in its own shape; what is too much is cut off evenly.</summary>
    Cover,
}

/// <summary>
/// A sprite or, without one, a plain shape. Both can have round corners, a border line, a lower lip and a shadow, so that
/// panels and buttons need no pictures.
/// </summary>
public sealed class Image : Graphic
{
    private Sprite? sprite;
    private ImageMode mode;
    private PictureFit fit;
    private FillKind fillKind;
    private float fillAmount = 1;
    private bool fillReversed;
    private Fill fill = Color.White;
    private Corners radius;
    private Color line = Color.Clear, lip = Color.Clear;
    private float lineWidth = 2, lineInset, lineDash, lipHeight = 6;
    private Shadow shadow, glow;
    private SKShader? gradient;
    private (Fill Fill, SKRect Area, Color Tint) gradientKey;
    private SKImage? steps;

    [Field("sprite")]
    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            Change(ref sprite, value);
            if (Object is { ActiveInHierarchy: true })
                value?.Texture.Prepare();
        }
    }

    [Field("mode")]
    public ImageMode Mode
    {
        get => mode;
        set => Change(ref mode, value);
    }

    [Field("fit")]
    public PictureFit Fit
    {
        get => fit;
        set => Change(ref fit, value);
    }

    [Field("fillKind")]
    public FillKind FillKind
    {
        get => fillKind;
        set => Change(ref fillKind, value);
    }

    /// <summary>0…1, for <see cref="ImageMode.Filled"/>.</summary>
    [Field("fillAmount")]
    public float FillAmount
    {
        get => fillAmount;
        set => Change(ref fillAmount, Math.Clamp(value, 0, 1));
    }

    /// <summary>From the right, the top or counter-clockwise.</summary>
    [Field("fillReversed")]
    public bool FillReversed
    {
        get => fillReversed;
        set => Change(ref fillReversed, value);
    }

    /// <summary>What the shape is painted with while there is no sprite; <see cref="Graphic.Color"/> multiplies it.</summary>
    [Field("fill")]
    public Fill Fill
    {
        get => fill;
        set => Change(ref fill, value);
    }

    [Field("radius")]
    public Corners Radius
    {
        get => radius;
        set => Change(ref radius, value);
    }

    /// <summary>A border line; clear for none.</summary>
    [Field("line")]
    public Color Line
    {
        get => line;
        set => Change(ref line, value);
    }

    [Field("lineWidth")]
    public float LineWidth
    {
        get => lineWidth;
        set => Change(ref lineWidth, value);
    }

    /// <summary>How far inside the edge the line runs.</summary>
    [Field("lineInset")]
    public float LineInset
    {
        get => lineInset;
        set => Change(ref lineInset, value);
    }

    /// <summary>Length of the dashes; 0 for a whole line.</summary>
    [Field("lineDash")]
    public float LineDash
    {
        get => lineDash;
        set => Change(ref lineDash, value);
    }

    /// <summary>The darker lower edge that a pressed button sinks into; clear for none.</summary>
    [Field("lip")]
    public Color Lip
    {
        get => lip;
        set => Change(ref lip, value);
    }

    [Field("lipHeight")]
    public float LipHeight
    {
        get => lipHeight;
        set => Change(ref lipHeight, value);
    }

    [Field("shadow")]
    public Shadow Shadow
    {
        get => shadow;
        set => Change(ref shadow, value);
    }

    [Field("glow")]
    public Shadow Glow
    {
        get => glow;
        set => Change(ref glow, value);
    }

    public void SetNativeSize()
    {
        if (sprite is not null)
            Box.Size = sprite.Size;
    }

    protected internal override void OnEnable() => sprite?.Texture.Prepare();

    internal override Rect Extent
    {
        get
        {
            var area = Box.Area;
            var reach = Math.Max(shadow.Reach, glow.Reach);
            return new Rect(area.X - reach, area.Y - reach, area.Width + 2 * reach, area.Height + 2 * reach);
        }
    }

    internal override bool IsOpaque =>
        sprite is null && fill.From.A >= 1 && fill.To.A >= 1 && Tint.A >= 1 && radius.Largest <= 0 && Hole.Radius <= 0 && Material is null && mode != ImageMode.Filled;

    internal override int Layers => Tint.A <= 0 ? 0 : lip.A > 0 || line.A > 0 || shadow.Reach > 0 || glow.Reach > 0 ? 2 : 1;

    internal override void Paint(Painter painter)
    {
        var tint = Tint;
        if (tint.A <= 0)
            return;
        var area = Box.Area;
        if (area.Width <= 0 || area.Height <= 0)
            return;

        // A pressed button has moved down as a whole: what it stands on has not.
        var sunk = Get<Selectable>()?.Sunk ?? 0;
        var ground = area with { Y = area.Y + sunk };
        glow.Draw(painter, ground, radius, tint.A);
        shadow.Draw(painter, ground, radius, tint.A);
        if (lip.A > 0)
        {
            radius.Draw(painter.Canvas, (ground with { Height = ground.Height - sunk }).FlippedY(), painter.PaintOf(lip.WithAlpha(lip.A * tint.A)));
            area = area with { Y = area.Y + lipHeight, Height = area.Height - lipHeight };
        }

        if (sprite is null)
            PaintShape(painter, area, tint);
        else
            PaintSprite(painter, sprite, area, tint);
        if (line.A > 0)
            PaintLine(painter, area, tint.A);
    }

    private void PaintShape(Painter painter, Rect area, Color tint)
    {
        if (mode == ImageMode.Filled && fillAmount < 1)
        {
            if (fillAmount <= 0)
                return;
            if (fillKind == FillKind.Radial)
            {
                painter.DrawFilled(Plain, area, fill.From * tint, fillKind, fillAmount, fillReversed, Material);
                return;
            }
            var (part, rest) = fillKind == FillKind.Horizontal
                ? (area with { Width = area.Width * fillAmount }, new Vector2(area.Width * (1 - fillAmount), 0))
                : (area with { Height = area.Height * fillAmount }, new Vector2(0, area.Height * (1 - fillAmount)));
            area = fillReversed ? part with { X = part.X + rest.X, Y = part.Y + rest.Y } : part;
        }
        if (Material is not null)
        {
            painter.Draw(Plain, area, fill.From * tint, Material);
            return;
        }

        var flipped = area.FlippedY();
        if (fill.From == fill.To)
        {
            radius.Draw(painter.Canvas, flipped, painter.PaintOf(fill.From * tint));
            return;
        }
        var paint = painter.PaintOf(Color.White.WithAlpha(tint.A));
        paint.Shader = Gradient(flipped, tint.WithAlpha(1));
        radius.Draw(painter.Canvas, flipped, paint);
        paint.Shader = null;
    }

    /// <summary>
    /// A strip with all steps between the two colours, stretched over the area: without a graphics card more than ten times
    /// as fast as working them out for each pixel.
    /// </summary>
    private SKShader Gradient(SKRect area, Color tint)
    {
        const int count = 256;
        var key = (fill, area, tint);
        if (gradient is not null && gradientKey == key)
            return gradient;
        if (steps is null || gradientKey.Fill != fill || gradientKey.Tint != tint)
        {
            using var strip = new SKBitmap(fill.IsSideways ? count : 1, fill.IsSideways ? 1 : count);
            for (var i = 0; i < count; i++)
                strip.SetPixel(fill.IsSideways ? i : 0, fill.IsSideways ? 0 : i, Color.Lerp(fill.From, fill.To, i / (count - 1f)) * tint);
            steps?.Dispose();
            steps = SKImage.FromBitmap(strip);
        }
        gradient?.Dispose();
        gradientKey = key;
        return gradient = steps.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, SKSamplingOptions.Default,
            SKMatrix.CreateScaleTranslation(area.Width / steps.Width, area.Height / steps.Height, area.Left, area.Top));
    }

    private void PaintSprite(Painter painter, Sprite picture, Rect area, Color tint)
    {
        var target = area;
        if (fit != PictureFit.Stretch && picture.Size is { X: > 0, Y: > 0 })
        {
            var (x, y) = (area.Width / picture.Size.X, area.Height / picture.Size.Y);
            var size = picture.Size * (fit == PictureFit.Inside ? Math.Min(x, y) : Math.Max(x, y));
            target = Rect.FromCorners(area.Center - size / 2, area.Center + size / 2);
        }
        var isCut = fit == PictureFit.Cover || radius.Largest > 0;
        if (isCut)
        {
            painter.Canvas.Save();
            radius.Clip(painter.Canvas, area.FlippedY());
        }
        switch (mode)
        {
            case ImageMode.Filled:
                painter.DrawFilled(picture, target, tint, fillKind, fillAmount, fillReversed, Material);
                break;
            case ImageMode.Tiled:
                painter.DrawTiled(picture, target, tint);
                break;
            default:
                painter.DrawSliced(picture, target, tint, Material);
                break;
        }
        if (isCut)
            painter.Canvas.Restore();
    }

    private void PaintLine(Painter painter, Rect area, float tintAlpha)
    {
        var inset = lineInset + lineWidth / 2;
        var paint = painter.PaintOf(line.WithAlpha(line.A * tintAlpha));
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = lineWidth;
        using var dash = lineDash > 0 ? SKPathEffect.CreateDash([lineDash, lineDash], 0) : null;
        paint.PathEffect = dash;
        var flipped = area.FlippedY();
        flipped.Inflate(-inset, -inset);
        radius.Inset(inset).Draw(painter.Canvas, flipped, paint);
        paint.PathEffect = null;
        paint.Style = SKPaintStyle.Fill;
    }

    private static Sprite Plain { get; } = MakePlain();

    private static Sprite MakePlain()
    {
        using var bitmap = new SKBitmap(4, 4);
        bitmap.Erase(SKColors.White);
        return new Sprite(new Texture(SKImage.FromBitmap(bitmap)));
    }
}
