using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A part of a texture in its pixels, from the top left.</summary>
public readonly record struct PixelArea(int Left, int Top, int Right, int Bottom)
{
    public int Width => Right - Left;

    public int Height => Bottom - Top;

    public static implicit operator SKRectI(PixelArea area) => new(area.Left, area.Top, area.Right, area.Bottom);

    public static implicit operator SKRect(PixelArea area) => new(area.Left, area.Top, area.Right, area.Bottom);
}
