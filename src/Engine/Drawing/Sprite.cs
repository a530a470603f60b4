using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A part of a texture that scenes and views show. 100 pixels = 1 unit.</summary>
public sealed class Sprite : EngineObject
{
    public const float PixelsPerUnit = 100;

    public Sprite(Texture texture, PixelArea? area = null)
    {
        Texture = texture;
        Area = area ?? new PixelArea(0, 0, texture.Width, texture.Height);
        Size = new Vector2(Area.Width, Area.Height);
    }

    public Texture Texture { get; }

    /// <summary>Neighbours need two pixels of room, since smoothing looks a little beyond the edge.</summary>
    public PixelArea Area { get; }

    /// <summary>Authored size in pixels, which can differ from the stored one: pictures may be kept smaller than shown.</summary>
    public Vector2 Size { get; init; }

    /// <summary>0…1 from the bottom left.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    /// <summary>Nine-slice borders in authored pixels: left, top, right, bottom.</summary>
    public Vector4 Border { get; init; }

    /// <summary>A few soft spots of its colours, for the ground behind it. Drawn at once: keep it.</summary>
    public Sprite Blurred()
    {
        const int side = 32;
        using var surface = SKSurface.Create(new SKImageInfo(side, side));
        using var blur = SKImageFilter.CreateBlur(2.5f, 2.5f, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { ImageFilter = blur };
        surface.Canvas.DrawImage(Texture.Image, Area, SKRect.Create(side, side), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        return new Sprite(new Texture(surface.Snapshot())) { Size = Size };
    }

    /// <summary>How opaque it is at a point, blended from the four pixels around it.</summary>
    /// <param name="share">0…1 from the bottom left.</param>
    public float AlphaAt(Vector2 share)
    {
        share = Vector2.Clamp(share, Vector2.Zero, Vector2.One);
        var place = new Vector2(Area.Left + share.X * Area.Width, Area.Bottom - share.Y * Area.Height) - new Vector2(0.5f);
        var (left, top) = ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
        var (right, down) = (place.X - left, place.Y - top);
        return float.Lerp(float.Lerp(At(left, top), At(left + 1, top), right), float.Lerp(At(left, top + 1), At(left + 1, top + 1), right), down);

        unsafe float At(int x, int y)
        {
            byte alpha;
            (x, y) = (Math.Clamp(x, Area.Left, Area.Right - 1), Math.Clamp(y, Area.Top, Area.Bottom - 1));
            Texture.Image.ReadPixels(new SKImageInfo(1, 1, SKColorType.Alpha8), (nint)(&alpha), 1, x, y);
            return alpha / 255f;
        }
    }
}
